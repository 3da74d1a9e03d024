// Whole rooms: the program's side over the real media engine, against the stand-in service and its media server.
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "support/LivePerson.h"
#include "support/Places.h"

#include <QJsonArray>
#include <QTest>

using namespace std::chrono_literals;

namespace {

QJsonObject inRoom(QJsonObject more = {})
{
    more["room_number"] = LivePerson::roomNumber;
    return more;
}

} // namespace

// Lets several programs meet in one room and checks what one does by what the others list, hear
// and log. Each test makes its people with person(), and m_people keeps them until cleanup().
// Faults, cuts and roles are ordered through m_service.control(), whose record of requests also
// shows how often a program asked for a token or connected. Where a program would wait long, the
// test speeds up that person's own clock. m_lost stands apart: initTestCase() stops his server,
// and the last test looks at what became of him.
class LiveRoomTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        m_engine = std::make_unique<MediaEngine>(places::data(), m_clock);

        // The program takes half a minute to give up a server, so this one is stopped before the other tests; the last
        // one uses it.
        DevService doomed;
        m_lost = std::make_unique<LivePerson>(doomed, m_engine->rooms(), "omar");
        QVERIFY(m_lost->enter("Omar"));
        // Only his own clock is faster, so the other people keep normal time. His program goes on
        // trying while the event loop runs in the tests that follow.
        m_lost->clock.setSpeed(10);
        doomed.crash();
    }

    // The people end before the problems are read, so what their closing causes is counted. The
    // reset precedes the comparison, because a failing QCOMPARE would skip it and pass old faults
    // to the next test. m_lost isn't touched.
    void cleanup()
    {
        m_people.clear();
        QStringList problems;
        for (const QVariant &problem : m_service.problems().toVariantList())
            problems << problem.toString();
        m_service.control("POST", "reset");
        QCOMPARE(problems, QStringList());
    }

    void membersMeetAndTalk()
    {
        LivePerson &layla = person("layla");
        LivePerson &omar = person("omar");
        QVERIFY(layla.enter("ليلى"));
        QVERIFY(omar.enter("Omar"));
        QTRY_COMPARE(layla.people(), (QStringList{"Omar", "ليلى"}));
        QCOMPARE(omar.people(), layla.people());
        QTRY_VERIFY(hasLine(layla, "Omar joined the room"));

        QStringList heard;
        // Both listeners write to the same list, so it shows who received a message and also
        // whether anybody received it twice.
        const auto listen = [&heard](LivePerson &listener) {
            listener.room.session().messages().on("poll_vote", [&heard](const RoomMessage &message) {
                heard << message.senderName + u':' + message.content.text("pollId");
            });
        };
        listen(layla);
        listen(omar);
        wait(layla.room.session().messages().send({{"type", "poll_vote"}, {"pollId", "one"}}));
        // One entry means that Omar got it and that her own message didn't come back to her. An
        // echo that came later would spoil the next comparison.
        QTRY_COMPARE(heard, QStringList{"ليلى:one"});
        wait(omar.room.session().messages().send({{"type", "poll_vote"}, {"pollId", "two"}}, {layla.identity()}));
        QTRY_COMPARE(heard, (QStringList{"ليلى:one", "Omar:two"}));

        // The service makes her staff, and everybody knows.
        m_service.control("POST", "media/role", inRoom({{"identity", layla.identity()}, {"tp", roles::admin}}));
        QTRY_VERIFY(omar.room.session().roles().isStaff(layla.identity()));

        layla.room.exitRoom();
        QTRY_COMPARE(omar.people(), QStringList{"Omar"});
        QTRY_VERIFY(hasLine(omar, omar.texts.text("error.user_left", {{"name", "ليلى"}})));
        // Leaving with exitRoom() is reported to the service exactly once.
        QTRY_COMPARE(requests("disconnect"), 1);
    }

    // The service needn't stamp her new role on the connection that she has. So her program makes a new one, and nobody
    // sees her leave.
    void newStaffAreKnownAlsoWithAnOldStamp()
    {
        LivePerson &layla = person("layla");
        LivePerson &omar = person("omar");
        QVERIFY(layla.enter("Layla") && omar.enter("Omar"));
        QTRY_COMPARE(omar.people(), (QStringList{"Layla", "Omar"}));
        // Gives late lines about joining time to appear before they are noted below. One that came
        // afterwards would look as if she had left and returned.
        QTest::qWait(1000);
        const auto news = [&omar] {
            QStringList lines;
            for (const ChatMessage &line : omar.room.chatLog()->chatMessages()) {
                if (line.systemMessageType == "join" || line.systemMessageType == "leave")
                    lines << line.text;
            }
            return lines;
        };
        const QStringList before = news();
        // Her role changes in the service's data, and the message below announces it. Unlike in
        // the test above, media/role isn't used, so nothing here puts the role on her present
        // connection.
        m_service.changeRoom(LivePerson::roomNumber, {{"staff", QJsonObject{{"layla", roles::admin}}}});
        const QJsonObject message{{"type", "role_change"}, {"target_identity", layla.identity()}};
        m_service.control("POST", "media/say", inRoom({{"message", message}, {"topic", "role_update"}}));
        QTRY_VERIFY_WITH_TIMEOUT(omar.room.session().roles().isStaff(layla.identity()), 20'000);
        QTest::qWait(4000); // the server announces newcomers and who has left every three seconds
        QCOMPARE(news(), before);
        QCOMPARE(omar.people(), (QStringList{"Layla", "Omar"}));
        QCOMPARE(layla.people(), omar.people());
        const QJsonObject look{{"type", "template_update"}, {"template_id", 3}};
        // Her message changes the look for Omar, so the connection she has now carries messages
        // and his program accepts such a change from her.
        wait(layla.room.session().messages().send(look));
        QTRY_COMPARE(omar.room.chatTemplate()->chatTemplateId(), 3);
    }

    void theyHandTheMicrophoneOn()
    {
        LivePerson &layla = person("layla");
        LivePerson &omar = person("omar");
        QVERIFY(layla.enter("Layla") && omar.enter("Omar"));
        const auto hears = [](const LivePerson &listener, const LivePerson &speaker) {
            const ParticipantView *view = listener.room.participants()->find(speaker.identity());
            return view && view->micLive;
        };
        layla.room.floor()->pressMicButton();
        QTRY_VERIFY(hears(omar, layla));
        omar.room.floor()->pressMicButton();
        // Layla still has the microphone, so his press only puts him in the queue, and her program
        // sees him there.
        QTRY_COMPARE(omar.room.floor()->micState(), Floor::Queued);
        QTRY_COMPARE(layla.room.floor()->micQueue(), QStringList(omar.identity()));
        // Her second press gives the microphone back. Omar is next in the queue and goes live
        // without pressing again.
        layla.room.floor()->pressMicButton();
        QTRY_VERIFY(hears(layla, omar));
        QVERIFY(!hears(omar, layla));
    }

    // Her program restarts to change how it treats sound, as older versions do.
    void theOthersKeepHerPlaceWhileSheIsAway()
    {
        LivePerson &omar = person("omar");
        QVERIFY(omar.enter("Omar"));
        // A pointer, because a second program takes her place below. It is dangling from
        // pop_back() until then, which is why her identity is copied beforehand.
        LivePerson *layla = &person("layla");
        QVERIFY(layla->enter("Layla"));
        layla->room.floor()->pressMicButton();
        const QString identity = layla->identity();
        // The top row of Omar's list. Layla has to stay there through the whole absence, not
        // merely somewhere in the list.
        const auto first = [&] {
            const Participants &list = *omar.room.participants();
            return list.data(list.index(0), Participants::Participant).value<ParticipantView>();
        };
        QTRY_VERIFY(first().identity == identity && first().micLive && hasLine(omar, "Layla joined the room"));
        // Counted only after her joining line has appeared, so any further line about her leaving
        // or returning makes the number differ at the end.
        const auto lines = omar.room.chatLog()->chatMessages().size();
        omar.player.played.clear();

        const QJsonObject announcement{{"type", "audio_profile_transition"}, {"identity", identity}};
        wait(layla->room.session().messages().send(announcement));
        QTRY_VERIFY(first().isInAudioTransition);
        // This removes Layla because she was made last. Omar must be made before her, or his
        // program would end instead.
        m_people.pop_back(); // her program ends without leaving the room
        QTRY_VERIFY(!omar.room.session().connection().find(identity));
        // The connection has already lost her, but the list that Omar sees keeps her row and marks
        // it as in transition.
        QVERIFY(first().identity == identity && first().isInAudioTransition);

        layla = &person("layla");
        constexpr bool isSilent = true, wasHeard = true;
        // Called directly instead of through enter(), because these two flags have to be passed.
        // With them her microphone opens again without a press.
        QVERIFY(wait(layla->room.connectToRoom("Layla", "Majlis", LivePerson::roomNumber, isSilent, wasHeard)));
        QTRY_COMPARE(layla->room.floor()->micState(), Floor::Open);
        layla->room.session().audioTransitions().sendAudioTransitionEnd();
        QTRY_VERIFY(first().identity == identity && first().micLive && !first().isInAudioTransition);
        // For Omar nothing happened: there is no new line in the chat and no sound was played.
        QCOMPARE(omar.room.chatLog()->chatMessages().size(), lines);
        QCOMPARE(omar.player.played, QStringList());
    }

    void aBrokenConnectionIsTakenUpAgain_data()
    {
        QTest::addColumn<bool>("resumable");
        QTest::newRow("it goes on") << true;
        QTest::newRow("it begins anew") << false;
    }
    void aBrokenConnectionIsTakenUpAgain()
    {
        QFETCH(bool, resumable);
        LivePerson &layla = person("layla");
        LivePerson &omar = person("omar");
        LivePerson &james = person("james");
        QVERIFY(layla.enter("Layla") && omar.enter("Omar") && james.enter("James"));
        QTRY_COMPARE(layla.people(), (QStringList{"James", "Layla", "Omar"}));

        m_service.control("POST", "media/cut", inRoom({{"identity", layla.identity()}, {"resumable", resumable}}));
        QTRY_COMPARE(layla.room.connectionState(), RoomConnectionState::Reconnecting);
        // James leaves while she is cut off. When she is back, her list must lack him, although
        // she can't have seen him go.
        james.room.leaveRoom();
        QTRY_COMPARE(layla.room.connectionState(), RoomConnectionState::Connected);
        QTRY_COMPARE(layla.people(), (QStringList{"Layla", "Omar"}));
        // One token for each of the three people. Both ways of reconnecting therefore manage with
        // the token she already had.
        QCOMPARE(requests("generate_token"), 3);
    }

    // The media server refuses everybody for a while. Then the program asks for a new token and connects anew.
    void aLostConnectionIsReplaced()
    {
        LivePerson &layla = person("layla");
        LivePerson &omar = person("omar");
        LivePerson &james = person("james");
        QVERIFY(layla.enter("Layla") && omar.enter("Omar") && james.enter("James"));
        QTRY_COMPARE(layla.people(), (QStringList{"James", "Layla", "Omar"}));
        // Set before the break to see whether the choice survives when the connection is replaced
        // by a new one.
        layla.room.session().connection().setRoomAudioOff(true);

        m_service.control("POST", "faults", {{"endpoint", "/rtc"}, {"status", 503}});
        m_service.control("POST", "media/cut", inRoom({{"identity", layla.identity()}}));
        layla.clock.setSpeed(10);
        QTRY_COMPARE(layla.room.connectionState(), RoomConnectionState::Reconnecting);
        james.room.leaveRoom();
        // Three tokens were needed for entering. A fourth shows that her program no longer tries
        // to resume but is joining anew.
        QTRY_VERIFY(requests("generate_token") > 3);
        layla.clock.setSpeed(1);
        const int tries = requests("/rtc");
        QTRY_VERIFY(requests("/rtc") > tries + 4); // by now her program has closed the old connection
        m_service.control("DELETE", "faults");
        QTRY_COMPARE(layla.room.connectionState(), RoomConnectionState::Connected);
        QTRY_COMPARE(layla.people(), (QStringList{"Layla", "Omar"}));
        QTRY_COMPARE(omar.people(), layla.people());
        // The others must not notice the change of connection as a departure.
        QVERIFY(!hasLine(omar, "Layla left the room")); // for Omar she was there all the time
        QVERIFY(layla.room.session().connection().roomAudioOff());
        wait(layla.room.session().messages().send({{"type", "poll_vote"}}));
        QTest::qWait(500);
        QVERIFY(layla.room.isInRoom()); // the late end of the old connection doesn't put her out
    }

    void theServerPutsHimOut()
    {
        LivePerson &layla = person("layla");
        QVERIFY(layla.enter("Layla"));
        m_service.control("POST", "media/remove", inRoom({{"identity", layla.identity()}}));
        QTRY_VERIFY(!layla.room.isInRoom());
        // Being put out isn't final: the same program can enter again.
        QVERIFY(layla.enter("Layla"));
    }

    void aJoinThatFailsSaysWhy()
    {
        LivePerson &layla = person("layla");
        const QJsonObject wrong{{"token", "eyJhbGciOiJIUzI1NiJ9.e30.wrong"}};
        // The fault holds for one reply only, so the second attempt gets a proper token and fails
        // for its own reason. The two causes must give different codes.
        m_service.control("POST", "faults", {{"endpoint", "generate_token"}, {"merge", wrong}, {"times", 1}});
        QVERIFY(!layla.enter("Layla"));
        QCOMPARE(layla.room.lastConnectErrorCode(), "W1014");

        // Nothing answers the swallowed request, so the program has to wait until its own time
        // limit. The faster clock shortens that.
        layla.clock.setSpeed(10);
        m_service.control("POST", "faults", {{"endpoint", "/rtc"}, {"swallow", "silent"}, {"times", 1}});
        QVERIFY(!layla.enter("Layla"));
        QCOMPARE(layla.room.lastConnectErrorCode(), "W1011");
        QVERIFY(!layla.room.isInRoom());
    }

    // When somebody comes back at once, the end of his earlier connection must not remove him.
    void whoComesBackAtOnceStays()
    {
        LivePerson &layla = person("layla");
        // The delay keeps the first attempt under way long enough for her to leave in the middle
        // of it.
        m_service.control("POST", "faults", {{"endpoint", "/rtc"}, {"delay_ms", 300}, {"times", 1}});
        Scope scope;
        // Starts the attempt without waiting for it. The next check makes sure that it has reached
        // the media server before she leaves.
        scope.run([&]() -> Task<> { co_await layla.room.connectToRoom("Layla", "Majlis", LivePerson::roomNumber); });
        QTRY_VERIFY(requests("/rtc") == 1);
        layla.room.leaveRoom();
        QVERIFY(layla.enter("Layla"));
        layla.room.exitRoom();
        QVERIFY(layla.enter("Layla"));
        // Both departures are reported, the one from the unfinished attempt and the one from the
        // finished connection.
        QTRY_COMPARE(requests("disconnect"), 2);
        // Longer than the 300 ms delay, so the late end of the first attempt has had time to do
        // harm. The server must then count exactly one person.
        QTest::qWait(500);
        QVERIFY(layla.room.isInRoom());
        QCOMPARE(m_service.control("POST", "media/people", inRoom())["people"].toArray().size(), 1);
    }

    void aServerThatIsGoneForGoodIsGivenUp()
    {
        // His time has been running since initTestCase(), so after the other tests little of this
        // wait is left. When this test runs alone, the limit has to cover all of it.
        QTRY_VERIFY_WITH_TIMEOUT(!m_lost->room.isInRoom(), 30'000);
        QCOMPARE(
            m_lost->room.errorText(),
            m_lost->texts.text("error.reconnect_failed", {{"reason", m_lost->texts.text("error.server_unavailable")}}));
    }

private:
    // The reference stays valid when more people are added, since the vector moves only the
    // pointers. It ends with cleanup() or when that person is removed.
    LivePerson &person(const QString &account)
    {
        m_people.push_back(std::make_unique<LivePerson>(m_service, m_engine->rooms(), account));
        return *m_people.back();
    }

    // Asks the service for its record and counts exact matches of the endpoint. The count covers
    // everybody who uses m_service, not one person.
    int requests(const QString &endpoint)
    {
        int count = 0;
        const QJsonArray all = m_service.control("GET", "requests")["requests"].toArray();
        for (const auto &request : all)
            count += request.toObject()["endpoint"] == endpoint;
        return count;
    }

    static bool hasLine(const LivePerson &person, const QString &text)
    {
        const auto &lines = person.room.chatLog()->chatMessages();
        return std::any_of(lines.begin(), lines.end(), [&](const ChatMessage &line) { return line.text == text; });
    }

    DevService m_service;
    SystemClock m_clock;
    std::unique_ptr<MediaEngine> m_engine;
    // Declared after the engine and the service, so whoever is still here at the end is destroyed
    // before them.
    std::vector<std::unique_ptr<LivePerson>> m_people;
    std::unique_ptr<LivePerson> m_lost;
};

// Runs with a QCoreApplication, so these tests need no display.
QTEST_GUILESS_MAIN(LiveRoomTest)
#include "test_live_room.moc"
