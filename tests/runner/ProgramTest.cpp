// The real program with the test engine, on both systems.
#include "Program.h"

#include <gtest/gtest.h>

#include <filesystem>

TEST(ProgramTest, showsItsWindowWithTheFirstFrame)
{
    Program program({"--plain", "with space", "غرفة"});
    EXPECT_EQ(program.next(), "start [--plain] [with space] [غرفة]");
    EXPECT_EQ(program.ask("window"), "hidden 1280x720 Tavu");
    EXPECT_EQ(program.ask("frame"), "drawn");
    EXPECT_EQ(program.ask("window"), "shown 1280x720 Tavu");
}

TEST(ProgramTest, leavesTheCloseButtonToTheApplication)
{
    Program program;
    program.next();
    program.ask("frame");
    EXPECT_EQ(program.ask("close"), "tavuapp/lifecycle onWindowCloseRequested");
    EXPECT_EQ(program.ask("window"), "shown 1280x720 Tavu");
    program.tell("end");
    EXPECT_EQ(program.next(), "view destroyed");
    EXPECT_EQ(program.exitCode(), 0);
}

// If the application refused to end, the system would wait for it, and the user would stay on the stage.
TEST(ProgramTest, letsTheApplicationLeaveWhenTheSessionEnds)
{
    Program program;
    program.next();
    program.ask("frame");
    EXPECT_EQ(program.ask("log out"), "tavuapp/lifecycle onSessionEnding");
}

TEST(ProgramTest, tellsThatItCantStart)
{
    Program viewless({"--without-view"});
    EXPECT_TRUE(viewless.closeMessage());
    EXPECT_EQ(viewless.exitCode(), 1);

    std::filesystem::rename("host/data", "host/elsewhere");
    Program bare;
    EXPECT_TRUE(bare.closeMessage());
    EXPECT_EQ(bare.exitCode(), 1);
    std::filesystem::rename("host/elsewhere", "host/data");
}

TEST(ProgramTest, handsTheLinkOfASecondStartToTheFirst)
{
    Program first;
    first.next();
    first.ask("frame");

    Program second({"--plain", "tavu://room/42/"});
    EXPECT_EQ(second.exitCode(), 0);
    EXPECT_EQ(second.next(), "end"); // it started no engine
    EXPECT_EQ(first.next(), "tavuapp/deeplink onDeepLink [tavu://room/42]");

    Program third({"https://example.org/"});
    EXPECT_EQ(third.exitCode(), 0);
    EXPECT_EQ(first.ask("frame"), "drawn"); // and nothing before it
}

TEST(ProgramTest, startsAgainAfterACrash)
{
    Program first;
    first.next();
    first.kill();

    Program next({"tavu://room/42"});
    EXPECT_EQ(next.next(), "start [tavu://room/42]");
    Program second({"tavu://room/43"});
    EXPECT_EQ(next.next(), "tavuapp/deeplink onDeepLink [tavu://room/43]");
}

TEST(ProgramTest, answersTheApplicationsCalls)
{
    const std::pair<const char *, const char *> calls[] = {
        {"call tavuapp/titlebar setTitleBarColor r=25 g=118", "error INVALID_ARGS: Expected {r, g, b}"},
        {"call tavuapp/titlebar resetTitleBarColor", "success"},
        {"call tavuapp/titlebar other", "not implemented"},
        {"call tavuapp/taskbar_badge setBadge", "success"},
        {"call tavuapp/taskbar_badge clearBadge", "success"},
        {"call tavuapp/taskbar_badge other", "not implemented"},
    };
    Program program;
    program.next();
    for (auto [call, answer] : calls)
        EXPECT_EQ(program.ask(call), answer) << call;
}
