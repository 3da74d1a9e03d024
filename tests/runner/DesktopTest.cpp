// What the program tells a Linux desktop about its window.
#include "Program.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sys/socket.h>
#include <sys/un.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// An own session, apart from programs that run beside the tests.
class Session : public testing::Environment
{
    // Runs before the first test, so every program started later inherits the folder. mkdtemp
    // writes the final name into the array itself, which is why setenv can use it.
    void SetUp() override
    {
        char folder[] = "/tmp/tavu-test-XXXXXX";
        m_folder = mkdtemp(folder);
        setenv("XDG_RUNTIME_DIR", folder, 1);
    }
    void TearDown() override { std::filesystem::remove_all(m_folder); }

    std::filesystem::path m_folder;
};
// The initializer registers the environment before main runs the tests. GoogleTest takes ownership
// of the object, so nothing here deletes it.
const auto session = testing::AddGlobalTestEnvironment(new Session);

// The signal and the answer may come in either order.
std::vector<std::string> twoLines(Program &program)
{
    // Sorting makes the result independent of the order of arrival: "launcher: ..." comes before
    // "success".
    std::vector<std::string> lines{program.next(), program.next()};
    std::sort(lines.begin(), lines.end());
    return lines;
}

} // namespace

TEST(Desktop, tintsTheTitleBar)
{
    Program program;
    // Takes the line that reports the start. Left in the queue, it would be returned as the answer
    // to the first ask.
    program.next();
    EXPECT_EQ(program.ask("call tavuapp/titlebar setTitleBarColor r=25 g=118 b=210"), "success");
    EXPECT_EQ(program.ask("property _GTK_THEME_VARIANT UTF8_STRING"), "dark");

    // The property holds the path of a colour scheme file, so the test reads that file. The values
    // r=25 g=118 b=210 must appear there as "25,118,210", with white as the foreground.
    std::ifstream scheme(program.ask("property _KDE_NET_WM_COLOR_SCHEME STRING"));
    std::string text{std::istreambuf_iterator<char>(scheme), {}};
    EXPECT_NE(text.find("activeBackground=25,118,210\nactiveForeground=255,255,255\n"), std::string::npos) << text;

    EXPECT_EQ(program.ask("call tavuapp/titlebar resetTitleBarColor"), "success");
    EXPECT_EQ(program.ask("property _GTK_THEME_VARIANT UTF8_STRING"), "");
    EXPECT_EQ(program.ask("property _KDE_NET_WM_COLOR_SCHEME STRING"), "");
}

TEST(Desktop, countsUnreadOnTheLauncher)
{
    Program program;
    program.next();
    EXPECT_EQ(program.ask("listen"), "listening");
    // Uses tell and not ask, because two lines follow and ask would take whichever came first.
    program.tell("call tavuapp/taskbar_badge setBadge count=3 requestAttention=true");
    EXPECT_EQ(twoLines(program), (std::vector<std::string>{"launcher: 3, shown, urgent", "success"}));
    program.tell("call tavuapp/taskbar_badge clearBadge");
    EXPECT_EQ(twoLines(program), (std::vector<std::string>{"launcher: 0", "success"}));
}

TEST(Desktop, leavesInOrderWhenItIsTerminated)
{
    Program program;
    program.next();
    program.ask("frame");
    program.terminate();
    EXPECT_EQ(program.next(), "tavuapp/lifecycle onSessionEnding");
    program.terminate(); // the test engine hasn't ended it, and the second signal does
    EXPECT_EQ(program.next(), "end");
}

TEST(Desktop, startsAnewInPlaceOfOneThatHangs)
{
    Program first;
    first.next();
    first.ask("hang");

    // The first program no longer answers, so the second shows a message. Once that is closed, the
    // second starts with its own link, and the output of the first ends.
    Program second({"tavu://room/42"});
    EXPECT_TRUE(second.closeMessage());
    EXPECT_EQ(second.next(), "start [tavu://room/42]");
    EXPECT_EQ(first.next(), "end");
}

// In the temporary directory another user could have taken the folder before.
TEST(Desktop, knowsTheFirstOneByAFolderAtHome)
{
    if (std::filesystem::exists("/run/user/" + std::to_string(geteuid())))
        GTEST_SKIP() << "the system has a folder for that";
    // Copied into strings, because the pointers from getenv may not outlast the changes below.
    std::string runtime = std::getenv("XDG_RUNTIME_DIR");
    std::string home = std::getenv("HOME");
    unsetenv("XDG_RUNTIME_DIR");
    setenv("HOME", (runtime + "/home").c_str(), 1);
    {
        Program first;
        first.next();
        Program second({"tavu://room/42"});
        // The second program ends with 0 after handing its link to the first, which reports it.
        EXPECT_EQ(second.exitCode(), 0);
        EXPECT_EQ(first.next(), "tavuapp/deeplink onDeepLink [tavu://room/42]");
        EXPECT_TRUE(std::filesystem::exists(runtime + "/home/.cache/tavu/tavu.lock"));
    }
    setenv("HOME", home.c_str(), 1);
    setenv("XDG_RUNTIME_DIR", runtime.c_str(), 1);
}

TEST(Desktop, takesLinksOfItsOwnUserOnly)
{
    if (geteuid() != 0)
        GTEST_SKIP() << "only root can act as somebody else";
    Program program;
    program.next();
    std::filesystem::path folder = std::getenv("XDG_RUNTIME_DIR");
    // mkdtemp leaves the folder open to its owner alone. Without wider permissions the other
    // user's message would already fail in sendto, and the program's own check would not be
    // reached.
    std::filesystem::permissions(folder, std::filesystem::perms(0755));
    std::filesystem::permissions(folder / "tavu.socket", std::filesystem::perms(0777));

    sockaddr_un address{AF_UNIX, {}};
    (folder / "tavu.socket").string().copy(address.sun_path, sizeof address.sun_path - 1);
    // Sends from a child process, since root can't take back setuid. The child leaves by _exit, so
    // it doesn't run the parent's cleanup, and its status tells whether the message went out.
    auto sendAs = [&](uid_t user) {
        std::string message = "\ntavu://" + std::to_string(user); // the first line is for an activation token
        pid_t child = fork();
        if (child == 0) {
            int socket = ::socket(AF_UNIX, SOCK_DGRAM, 0);
            bool sent = setuid(user) == 0 && sendto(socket, message.data(), message.size(), 0,
                                                    reinterpret_cast<sockaddr *>(&address), sizeof address) > 0;
            _exit(sent ? 0 : 1);
        }
        int status = 1;
        waitpid(child, &status, 0);
        return status == 0;
    };
    EXPECT_TRUE(sendAs(65534));
    EXPECT_TRUE(sendAs(0));
    // Both messages were sent, that of 65534 first. As the next line already belongs to user 0,
    // the earlier one was dropped.
    EXPECT_EQ(program.next(), "tavuapp/deeplink onDeepLink [tavu://0]");
}
