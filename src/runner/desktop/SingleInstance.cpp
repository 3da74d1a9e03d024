#include "SingleInstance.h"

#include "runner/DebugOutput.h"

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <poll.h>
#include <pwd.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>
#include <utility>

namespace runner {
namespace {

constexpr auto patience = std::chrono::seconds(5); // the first one may still be starting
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

// Whether the folder belongs to this user alone and files can be written there. Without a lock, two running programs
// would overwrite each other's settings.
bool belongsToUser(const std::filesystem::path &folder)
{
    struct stat info;
    return lstat(folder.c_str(), &info) == 0 && S_ISDIR(info.st_mode) && info.st_uid == geteuid() &&
           !(info.st_mode & (S_IWGRP | S_IWOTH)) && access(folder.c_str(), W_OK | X_OK) == 0;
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

SingleInstance::Place SingleInstance::claim(const Start &start)
{
    if (m_folder.empty() || takeLock())
        return Place::First;
    debugLine("TAVU: Second instance detected");
    std::string message = start.activationToken + '\n' + start.link;
    auto end = std::chrono::steady_clock::now() + patience;
    int first = -1;
    Place place = Place::Stuck;
    while (place == Place::Stuck && std::chrono::steady_clock::now() < end) {
        if (first < 0) // the first program may have its lock, but not its socket yet
            first = connectToFirst();
        if (first >= 0 && !message.empty()) {
            if (send(first, message.data(), message.size(), MSG_DONTWAIT) > 0)
                message.clear();
            else
                close(std::exchange(first, -1));
        }
        pollfd answer{first, POLLIN, 0};
        char taken = 0;
        if (poll(&answer, 1, 20) > 0 && recv(first, &taken, 1, MSG_DONTWAIT) == 1)
            place = Place::Second;
        else if (takeLock()) // the first program was about to end, and has done so
            place = Place::First;
    }
    if (first >= 0)
        close(first);
    if (place == Place::Stuck)
        debugLine("TAVU: The running instance doesn't answer");
    return place;
}

void SingleInstance::endFirst() const
{
    int holder = 0;
    std::ifstream(m_folder / "tavu.lock") >> holder;
    if (holder > 0)
        kill(holder, SIGKILL);
}

// The system releases the lock when the process ends, so a crash can't keep the user out. Where the file can't be
// written, the program starts without a lock.
bool SingleInstance::takeLock()
{
    m_lock = open((m_folder / "tavu.lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
    if (m_lock < 0)
        return true;
    if (flock(m_lock, LOCK_EX | LOCK_NB) == 0) {
        std::string holder = std::to_string(getpid()) + '\n';
        if (ftruncate(m_lock, 0) != 0 || write(m_lock, holder.data(), holder.size()) < 0)
            debugLine("TAVU: The lock doesn't name its holder");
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
    int on = 1; // the system adds the sender to every message
    setsockopt(m_socket, SOL_SOCKET, SO_PASSCRED, &on, sizeof on);
    bind(m_socket, reinterpret_cast<const sockaddr *>(&*address), sizeof *address);
}

// Makes a socket that only the first program can answer: bound without a path, it gets a name of its own from the
// system. Negative while the first program doesn't listen.
int SingleInstance::connectToFirst() const
{
    auto address = addressIn(m_folder);
    if (!address)
        return -1;
    int descriptor = ::socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    sockaddr_un unnamed{};
    unnamed.sun_family = AF_UNIX;
    if (bind(descriptor, reinterpret_cast<const sockaddr *>(&unnamed), sizeof unnamed.sun_family) == 0 &&
        connect(descriptor, reinterpret_cast<const sockaddr *>(&*address), sizeof *address) == 0)
        return descriptor;
    close(descriptor);
    return -1;
}

std::optional<SingleInstance::Start> SingleInstance::receive()
{
    std::string message(longestStart, '\0');
    iovec text{message.data(), message.size()};
    alignas(cmsghdr) char control[CMSG_SPACE(sizeof(ucred))];
    sockaddr_un asking{};
    msghdr header{};
    header.msg_name = &asking;
    header.msg_namelen = sizeof asking;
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

    sendto(m_socket, "", 1, MSG_DONTWAIT, reinterpret_cast<const sockaddr *>(&asking), header.msg_namelen);
    message.resize(size_t(size));
    auto line = message.find('\n');
    if (line == std::string::npos)
        return {};
    return Start{message.substr(line + 1), message.substr(0, line)};
}

// The home folder, as a last resort. In the temporary directory another user could have made a folder of that name;
// here he can't.
static std::filesystem::path homeFolder()
{
    auto home = std::getenv("HOME");
    auto user = getpwuid(geteuid());
    std::filesystem::path folder = home && *home ? home : user ? user->pw_dir : "";
    if (folder.empty())
        return folder;
    std::error_code failure;
    folder /= ".cache/tavu";
    std::filesystem::create_directories(folder, failure);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all, failure);
    return folder;
}

std::filesystem::path runtimeFolder()
{
    if (auto folder = std::getenv("XDG_RUNTIME_DIR"); folder && belongsToUser(folder))
        return folder;
    if (auto folder = "/run/user/" + std::to_string(geteuid()); belongsToUser(folder))
        return folder;
    auto folder = homeFolder();
    return belongsToUser(folder) ? folder : "";
}

} // namespace runner
