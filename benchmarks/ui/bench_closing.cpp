// Prints how much memory the program keeps after a sheet was opened and closed once, and after ten times. Needs a
// screen. bench_closing [DOOR] tries only the sheet behind that door.
#include "app/WalkFixture.h"

#include <QFile>
#include <QGuiApplication>
#include <QTest>

#include <cstdio>
#include <cstdlib>

using namespace std::chrono_literals;

namespace {

// The program's own memory, without what it shares with others.
double megabytes()
{
    QFile file("/proc/self/smaps_rollup");
    file.open(QFile::ReadOnly);
    for (const QByteArray &line : file.readAll().split('\n')) {
        if (line.startsWith("Pss_Anon:"))
            return line.simplified().split(' ').value(1).toDouble() / 1024;
    }
    qFatal("the system doesn't tell how much memory the program has");
}

double atRest(Walk &walk)
{
    QTest::qWait(2000); // until what was closed is deleted
    walk.clock.advance(21s); // the program gives freed memory back after a while
    QTest::qWait(1000);
    return megabytes();
}

void openAndClose(Walk &walk, const QString &door)
{
    const QVariantMap somebody{{"identity", "user_5001_77"}, {"name", "أبو فيصل"}};
    if (door == "emoji") // has no door, only a button
        walk.click(walk.text("chat.input.emoji"));
    else
        Openers::present().open(door, somebody);
    QTest::qWait(1000);
    walk.clock.advance(1s);
    if (qEnvironmentVariableIsSet("TAVU_PICTURES"))
        walk.save(door);
    if (door == "emoji")
        walk.click(walk.text("chat.input.keyboard"));
    else
        Dialogs::present().dismissAll();
    QTest::qWait(500);
}

} // namespace

int main(int count, char **arguments)
{
    QGuiApplication application(count, arguments);
    WalkFixture::initMain();
    DevService service(DevService::kind);
    Walk walk(service);
    walk.startSignedIn();
    walk.see(walk.text("login.menu.options_tooltip"));
    // As the room's root (9 in base/Roles.h) she may open every sheet.
    walk.mediaRooms.admitsAs->metadata = R"({"tp":9,"RT":"P","is_registered":true})";
    walk.enterRoom();
    std::printf("%-20s%10s%10s%10s\n", "MB", "before", "once", "ten times");
    for (const QString door : {"new_poll", "gift_leaderboard", "emoji", "send_gift", "gift_showcase", "profile",
                               "profile_editor", "assistant"}) {
        if (count > 1 && door != arguments[1])
            continue;
        const double before = atRest(walk);
        openAndClose(walk, door);
        const double once = atRest(walk);
        for (int time = 0; time < 9; ++time)
            openAndClose(walk, door);
        std::printf("%-20s%10.1f%+10.1f%+10.1f\n", qUtf8Printable(door), before, once - before, atRest(walk) - before);
    }
    std::fflush(stdout);
    std::_Exit(0); // frees nothing, so that a heap profiler sees what is kept
}
