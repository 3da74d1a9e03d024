// Two people hold polls, over the real media engine and the stand-in service.
#include "activities/Polls.h"
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "support/LivePerson.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

// Both main voters live as long as the test class: they enter one room in initTestCase and keep
// the state that a test leaves behind. Qt Test runs the slots in the order of their declaration,
// so the test in which Omar leaves has to follow the one that needs both. The last test has a
// service of its own and shares the media engine. Polls are opened with prepared dialog answers,
// and a tally is read from the votes in a person's own copy of the poll.
struct Voter : LivePerson {
    using LivePerson::LivePerson;

    void ask(const QString &question)
    {
        // The answer has to be queued before the dialog opens, since nobody is there to fill it
        // in. The tests below count on a single choice per person.
        dialogs.answers["NewPollDialog"] << QVariant(QVariantMap{{"question", question},
                                                                 {"options", QStringList{"Tea", "Coffee"}},
                                                                 {"allowMultiple", false},
                                                                 {"durationSeconds", 30}});
        openers.open("new_poll");
    }
    RoomPoll &poll() { return *polls.poll(); }
    QList<int> tally() { return {poll().poll().votes.of(0), poll().poll().votes.of(1)}; }

    Polls polls{ui, sounds, room};
};

class LivePollsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        const QJsonObject room{{"room_number", LivePerson::roomNumber},
                               {"staff", QJsonObject{{"omar", roles::blueSupervisor}, {"camille", roles::admin}}}};
        m_service.control("POST", "rooms", {{"rooms", QJsonArray{room}}});
        m_engine = std::make_unique<MediaEngine>(places::data(), m_clock);
        m_omar = std::make_unique<Voter>(m_service, m_engine->rooms(), "omar");
        m_camille = std::make_unique<Voter>(m_service, m_engine->rooms(), "camille");
        QVERIFY(m_omar->enter("Omar"));
        QVERIFY(m_camille->enter("Camille"));
        // That somebody has entered doesn't mean that the other one knows of it yet, so both lists
        // of participants are awaited before the first poll.
        QTRY_VERIFY(m_omar->room.participants()->find(m_camille->identity()));
        QTRY_VERIFY(m_camille->room.participants()->find(m_omar->identity()));
    }
    void cleanupTestCase()
    {
        QCOMPARE(m_service.problems(), QJsonArray());
        m_camille.reset();
        m_omar.reset();
    }

    void bothSeeTheSameTally()
    {
        m_omar->ask("Tea or coffee?");
        QTRY_COMPARE(m_camille->dialogs.open, QStringList{"PollVotingView"});
        QCOMPARE(m_camille->poll().creatorName(), "Omar");
        m_omar->poll().choose(0);
        m_camille->poll().choose(0);
        // With a single choice allowed, this replaces her vote for 0, so the tally ends at 1 and
        // 1. A vote that was added instead would give 2 and 1.
        m_camille->poll().choose(1);
        QTRY_COMPARE(m_omar->tally(), (QList{1, 1}));
        QTRY_COMPARE(m_camille->tally(), (QList{1, 1}));
        m_omar->poll().closePoll();
        QTRY_VERIFY(!m_camille->poll().canVote());
        // Closing is still being sent when closePoll() returns, so the sharing waits for it.
        QTRY_VERIFY(!m_omar->poll().isSending());
        m_omar->poll().sharePollResults();
        for (Voter *each : {m_omar.get(), m_camille.get()}) {
            QTRY_COMPARE(each->dialogs.open, QStringList{"PollResultsView"});
            QCOMPARE(each->tally(), (QList{1, 1}));
        }
    }

    void theCreatorLeaves()
    {
        m_omar->ask("And tomorrow?");
        QTRY_VERIFY(m_camille->poll().canVote());
        m_camille->poll().choose(1);
        QTRY_COMPARE(m_omar->tally(), (QList{0, 1}));
        wait(m_omar->room.leaveRoom());
        QCOMPARE(m_omar->dialogs.open, QStringList());
        m_camille->clock.setSpeed(20); // a poll still runs for a while without its creator
        // The list still holds the results view from the test before, which would satisfy the
        // check below at once.
        m_camille->dialogs.shown.clear();
        QTRY_VERIFY(!m_camille->poll().isActive());
        QTRY_COMPARE(m_camille->dialogs.shown, QStringList{"PollResultsView"});
        QCOMPARE(m_camille->dialogs.latest["totalVoters"], 1);
        // The next poll is asked for 30 seconds as well. Back at the usual speed, there is time to
        // see it active.
        m_camille->clock.setSpeed(1);
        m_camille->ask("The next one?");
        QTRY_VERIFY(m_camille->poll().isActive() && m_camille->poll().isOwn());
    }

    void simulatedMembersVoteAndAsk()
    {
        if (DevService::isOnLiveKit())
            QSKIP("nobody simulated comes there");
        DevService service(QStringList{"--company"});
        Voter layla(service, m_engine->rooms(), "master"); // with this account she is staff in every room
        QVERIFY(layla.enter("Layla"));
        layla.ask("Who is here?");
        // She hasn't voted herself, so the votes counted here come from simulated members.
        QTRY_VERIFY(layla.poll().totalVoters() > 1);
        layla.poll().closePoll();
        QTRY_VERIFY(!layla.poll().isSending());
        layla.poll().sharePollResults();
        QTRY_VERIFY(!layla.poll().isActive());

        // This poll belongs to somebody else, so she doesn't close it but waits until it ends.
        service.control("POST", "polls", {{"room_number", LivePerson::roomNumber}, {"seconds", 8}});
        QTRY_VERIFY(layla.poll().isActive());
        QVERIFY(!layla.poll().isOwn());
        layla.poll().choose(1);
        QTRY_VERIFY(!layla.poll().isActive());
        QVERIFY(layla.poll().poll().votes.votersOf(1).contains(layla.identity())); // as its creator counted
        QCOMPARE(service.problems(), QJsonArray());
    }

private:
    // Members are destroyed from the last to the first, so the voters go before the engine, the
    // clock and the service they were built on.
    DevService m_service;
    SystemClock m_clock;
    std::unique_ptr<MediaEngine> m_engine;
    std::unique_ptr<Voter> m_omar;
    std::unique_ptr<Voter> m_camille;
};

QTEST_GUILESS_MAIN(LivePollsTest)
#include "test_live_polls.moc"
