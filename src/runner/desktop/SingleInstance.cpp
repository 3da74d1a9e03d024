#include "SingleInstance.h"

#include "runner/DebugOutput.h"

#include <chrono>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <thread>
#include <unistd.h>

namespace runner {
namespace {

constexpr auto handOverLimit = std::chrono::seconds(5);
constexpr size_t longestStart = 64 * 1024;

std::optional<sockaddr_un> addressIn(const std::filesystem::path &folder)
{
    std::string path = folder / "tavu.socket";
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    if (path.size() >= sizeof address.sun_path)
        return {};
    std::memcpy(address.sun_path, path.c_str(), path.size());
    return address;
}

bool belongsToUser(const std::filesystem::path &folder)
{
    struct stat info;
    return lstat(folder.c_str(), &info) == 0 && S_ISDIR(info.st_mode) && info.st_uid == geteuid() &&
           !(info.st_mode & (S_IWGRP | S_IWOTH));
}

} // namespace

SingleInstance::SingleInstance(std::filesystem::path folder) : m_folder(std::move(folder)) {}

SingleInstance::~SingleInstance()
{
    for (int descriptor : {m_socket, m_lock}) {
        if (descriptor >= 0)
            close(descriptor);
    }
}

bool SingleInstance::isFirst(const Start &start)
{
    if (m_folder.empty() || takeLock())
        return true;
    debugLine("TAVU: Second instance detected");
    // The first one may be between its lock and its socket, or about to end: then this one takes its place.
    auto end = std::chrono::steady_clock::now() + handOverLimit;
    while (!handOver(start)) {
        if (std::chrono::steady_clock::now() > end) {
            debugLine("TAVU: The running instance doesn't answer");
            return false;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        if (takeLock())
            return true;
    }
    return false;
}

// The system drops the lock with the process, so a crash leaves nothing behind that could keep the user out.
// Nor does a folder that takes no file.
bool SingleInstance::takeLock()
{
    m_lock = open((m_folder / "tavu.lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
    if (m_lock < 0)
        return true;
    if (flock(m_lock, LOCK_EX | LOCK_NB) == 0) {
        listen();
        return true;
    }
    close(m_lock);
    m_lock = -1;
    return false;
}

void SingleInstance::listen()
{
    auto address = addressIn(m_folder);
    if (!address)
        return;
    unlink(address->sun_path);
    m_socket = ::socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    int on = 1; // every message then names its sender
    setsockopt(m_socket, SOL_SOCKET, SO_PASSCRED, &on, sizeof on);
    bind(m_socket, reinterpret_cast<const sockaddr *>(&*address), sizeof *address);
}

bool SingleInstance::handOver(const Start &start) const
{
    auto address = addressIn(m_folder);
    if (!address)
        return false;
    std::string message = start.activationToken + '\n' + start.link;
    int descriptor = ::socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    auto sent = sendto(descriptor, message.data(), message.size(), MSG_DONTWAIT,
                       reinterpret_cast<const sockaddr *>(&*address), sizeof *address);
    close(descriptor);
    return sent == ssize_t(message.size());
}

std::optional<SingleInstance::Start> SingleInstance::receive()
{
    std::string message(longestStart, '\0');
    iovec text{message.data(), message.size()};
    alignas(cmsghdr) char control[CMSG_SPACE(sizeof(ucred))];
    msghdr header{};
    header.msg_iov = &text;
    header.msg_iovlen = 1;
    header.msg_control = control;
    header.msg_controllen = sizeof control;
    auto size = recvmsg(m_socket, &header, MSG_CMSG_CLOEXEC);
    if (size < 0 || header.msg_flags & MSG_TRUNC)
        return {};

    ucred sender{0, uid_t(-1), 0};
    if (auto part = CMSG_FIRSTHDR(&header); part && part->cmsg_type == SCM_CREDENTIALS)
        std::memcpy(&sender, CMSG_DATA(part), sizeof sender);
    if (sender.uid != geteuid())
        return {};

    message.resize(size_t(size));
    auto line = message.find('\n');
    if (line == std::string::npos)
        return {};
    return Start{message.substr(line + 1), message.substr(0, line)};
}

std::filesystem::path runtimeFolder()
{
    std::string user = std::to_string(geteuid());
    if (auto folder = std::getenv("XDG_RUNTIME_DIR"); folder && belongsToUser(folder))
        return folder;
    if (auto folder = "/run/user/" + user; belongsToUser(folder))
        return folder;
    std::string folder = "/tmp/tavu-" + user;
    mkdir(folder.c_str(), 0700);
    return belongsToUser(folder) ? folder : "";
}

} // namespace runner
