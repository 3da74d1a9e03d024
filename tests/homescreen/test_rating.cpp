// When the user is asked how he likes the program.
#include "homescreen/AppRatingPrompter.h"
#include "services/ExternalLinks.h"
#include "support/ManualClock.h"
#include "support/Platform.h"
#include "support/ScriptedDialogs.h"

#include <QTest>

using namespace std::chrono_literals;

namespace {

// The parts that the question needs, with a clock that moves only when told. It begins on the home
// page, as the user is asked nowhere else.
struct Home {
    Home() { navigator.push(Navigator::home); }

    // Returns whether the user is asked when he comes back to the window. He answers with `answer`.
    bool asks(const std::optional<QVariant> &answer = std::nullopt)
    {
        dialogs.answers["AppRatingDialog"] = {answer};
        // Forgets earlier questions, so that the result speaks of this call alone.
        dialogs.shown.clear();
        rating.maybeShowAppRatingPrompt();
        // The question comes a moment after the call, so each asks() uses up two seconds. That is
        // why the tests stop ten seconds short of a limit: after the first call and 72 h - 10 s,
        // the second begins at 72 h - 8 s and ends at 72 h - 6 s.
        clock.advance(2s);
        return dialogs.shown.contains("AppRatingDialog");
    }

    ManualClock clock;
    MemoryPreferences preferences;
    ScriptedLauncher launcher;
    ExternalLinks links{launcher};
    ServiceAddresses addresses{"https://tavu.example"};
    Translations texts;
    ScriptedDialogs dialogs;
    Notices notices{clock};
    Openers openers{nullptr};
    Navigator navigator{nullptr};
    AccountChanges changes;
    // Built from the members above, so it has to stay below them, and `rating` below it.
    const Ui ui{clock, texts, dialogs, notices, openers, navigator, changes};
    AppRatingPrompter rating{ui, preferences, links, addresses};
};

} // namespace

class RatingTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void asksEverySevenDaysUntilHeHasRated()
    {
        Home home;
        QVERIFY(!home.asks()); // the first start; he is asked three days later
        home.clock.advance(72h - 10s);
        QVERIFY(!home.asks());
        home.clock.advance(10s);
        QVERIFY(home.asks());
        home.clock.advance(7 * 24h - 10s);
        QVERIFY(!home.asks());
        home.clock.advance(10s);
        // He agrees, but the page can't be opened. That must not count as rated, so he is asked
        // again a week later.
        home.launcher.working = false;
        QVERIFY(home.asks(true));
        home.clock.advance(7 * 24h);
        home.launcher.working = true;
        QVERIFY(home.asks(true)); // the page didn't open the last time
        QCOMPARE(home.launcher.opened, QList{QUrl("https://tavu.example/app/")});
        home.clock.advance(365 * 24h);
        QVERIFY(!home.asks());
    }

    void disturbsNobody()
    {
        Home home;
        QVERIFY(!home.asks());
        home.clock.advance(72h);
        // Without the preferences it can't be known when he was last asked, so he is left alone.
        home.preferences.available = false;
        QVERIFY(!home.asks());
        home.clock.advance(3s);
        home.preferences.available = true;
        home.navigator.push("/room");
        QVERIFY(!home.asks());
        home.navigator.pop();
        home.dialogs.open << "LogoutDialog";
        QVERIFY(!home.asks());
        home.dialogs.open.clear();
        bool isBusy = true;
        // Read through the reference at each call, so changing isBusy is enough to lift the
        // hindrance.
        home.dialogs.hasToAnswer = [&] { return isBusy; };
        QVERIFY(!home.asks());
        isBusy = false;
        QVERIFY(home.asks());
        QCOMPARE(home.dialogs.latest["focus"], false); // he may go on typing
    }

    void asksAtOnceFromTheMenu()
    {
        Home home;
        QVERIFY(!home.asks());
        home.clock.advance(72h - 10s);
        // Without a prepared answer the dialog stays open, which shows that the menu opens it
        // before the three days are over.
        home.dialogs.answers.clear();
        home.openers.open("rate_app");
        QCOMPARE(home.dialogs.open, QStringList("AppRatingDialog"));
        home.dialogs.answers["AppRatingDialog"] = {std::nullopt};
        home.openers.open("rate_app");
        QVERIFY(home.dialogs.open.isEmpty());
        // The three days since the first start are over as well, so only the question from the
        // menu can still hold this one back.
        home.clock.advance(6 * 24h);
        QVERIFY(!home.asks()); // the next seven days begin with the question from the menu, too
        home.clock.advance(24h);
        QVERIFY(home.asks());
    }
};

QTEST_GUILESS_MAIN(RatingTest)
#include "test_rating.moc"
