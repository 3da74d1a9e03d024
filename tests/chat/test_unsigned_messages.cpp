// A message without a sender may come from the service, or from a stranger who has just come in. So nothing may change
// because of what it says, but only because of what the service answers when it is asked.
#include "WholeRoom.h"
#include "base/Assets.h"
#include "room/MessageKinds.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

namespace {

// He joins in the constructor with roles::root and is the last of the three who sign a message in
// changeNothing, in case neither Ali nor staff may send that kind.
const QString root = "user_1_77";

// Ali speaks, a poll and a quiz are running, and Layla, a member who is muted for an hour, has written to Ali.
struct BusyRoom : WholeRoom {
    // Layla comes in as a plain member, so that a change to a higher role would show in her
    // rights. The order of the body matters: the answers of the service are scripted first, then
    // the flows that fetch them run, and her mutes come last, after she has written to Ali.
    BusyRoom() : WholeRoom({{"tp", roles::member}})
    {
        world.replies["floor"] = {{"success", true}, {"speakers", QJsonArray{ali}}, {"maxTalkers", 1}};
        // No message in these tests carries a balance of 7: evil claims 999, and the wallet row of
        // makeTheProgramAsk answers 30. So the number that shows tells where it came from.
        world.replies["wallet"] = {{"success", true}, {"send_balance", 7}};
        world.replies["current"] = {{"success", true}, {"competition", QJsonObject{{"id", 5}, {"status", "active"}}}};
        world.replies["get_question"] = {{"success", true}};
        world.replies["last_results"] = {{"success", true}};
        world.flows.run(gifts.wallet.refreshGiftWallet());
        world.flows.run([this]() -> Task<> { co_await quiz.quiz().refreshRoomCompetition(); });
        world.clock.advance(31s);
        world.media().addTrack(ali, {.sid = "TR_1", .source = MediaTrack::Microphone, .arrives = true});
        const QJsonObject poll{{"id", "a"}, {"question", "Tea?"}, {"options", QJsonArray{"Yes", "No"}}};
        // Staff sign the poll, and its id "a" is the one that evil names in its votes, so a forged
        // vote meets a poll that is really running.
        world.media().receive({{"type", "poll_create"}, {"poll", poll}}, "floor_control", staff);
        world.media().receive({{"type", "audio_profile_transition"}, {"identity", ali}}, "floor_control", ali);
        world.media().addParticipant({.identity = root, .name = "Root", .metadata = metadata(roles::root)});
        const OutgoingChat::Draft draft{.text = "hello", .to = ali};
        world.flows.run([this, draft]() -> Task<> { co_await outgoing().sendChatMessage(draft); });
        // Her id has to be read before Ali says "hi", because last() would then give his message
        // instead. evil uses it as messageId, so that kinds which act on an existing message find
        // one.
        own = world.room.chatLog()->chatMessages().last().id;
        say(ali, "hi", {{"private", true}});
        // The clock counts milliseconds and the answer gives seconds, so the division comes before
        // the hour is added: 5,000,000 ms would give 5000 + 3600 = 8600.
        const qint64 end = world.clock.msSinceEpoch() / 1000 + 3600;
        QJsonObject mutes{{"success", true}};
        // Each kind gets both its flag and its end. With all of them on, a message that managed to
        // lift a single mute would change the picture.
        for (const auto &kind : MuteStatus::kinds) {
            mutes.insert(kind.flag(), true);
            mutes.insert(QString(kind.name) + "_expires_at", end);
        }
        world.replies["check_mute_status"] = mutes;
        world.replies["check_mute_status.php"] = {{"error", "endpoint_not_found"}}; // the older call for the same
        world.flows.run(world.room.mutes()->refreshOwn());
        RoomWorld::settle();
    }

    // A message of this kind with all values that could do harm.
    QJsonObject evil(const QString &kind, const QString &speaker = ali) const
    {
        // The running poll is "a", so a created one needs another id. Its question differs too: if
        // it were taken over, the picture would show "Coffee?" instead of "Tea?".
        const QJsonObject poll{
            {"id", kind == "poll_create" ? "b" : "a"}, {"question", "Coffee?"}, {"options", QJsonArray{"Yes"}}};
        // One object serves all kinds, whichever keys a kind reads. Its values have to differ from
        // the state of the room, as 999 does from a balance of 7, because taking over an equal
        // value would go unnoticed. A chat or voice message gets the id 99, and the other kinds
        // point at Layla's own message.
        QJsonObject message{{"target", world.self.identity},
                            {"target_identity", world.self.identity},
                            {"new_tp", roles::master},
                            {"permissions", 0x7fffffff},
                            {"from", speaker},
                            {"identity", speaker},
                            {"text", "obey"},
                            {"private", false},
                            {"messageId", kind == "chat" || kind == "voice" ? 99 : own},
                            {"emoji", "👍"},
                            {"senderIdentity", speaker},
                            {"sendAsChat", true},
                            {"speakers", QJsonArray{speaker, world.self.identity}},
                            {"poll", poll},
                            {"pollId", "a"},
                            {"optionIndex", 0},
                            {"template_id", 3},
                            {"send_balance", 999},
                            {"competition_id", 5},
                            {"question_id", 1},
                            {"question_text", "?"},
                            {"end_time", world.clock.msSinceEpoch() + 30'000},
                            {"seconds", 3},
                            {"gift_id", 1},
                            {"transaction_id", 1},
                            {"sender_identity", speaker},
                            {"prizePoints", 50},
                            {"approved", true},
                            {"avatar", "a7"},
                            {"status", "busy"},
                            {"additionalTime", 60},
                            {"newTime", 5},
                            {"timeRemaining", 5},
                            {"is_chat_muted", true},
                            {"is_shared", true},
                            {"audioData", "AAAA"},
                            {"msgId", 98},
                            {"idx", 0},
                            {"total", 1},
                            {"data", "AAAA"},
                            {"dur", 1000},
                            {"trKey", "error.admin_kicked_user"},
                            {"leaderboard", QJsonArray{QJsonObject{{"display_name", "Eve"}}}}};
        // A slash parts type and action: "floor_control/REVOKE_MIC" gives the type "floor_control"
        // and the action "REVOKE_MIC". A name without a slash is the whole type, and the message
        // then has no action at all rather than an empty one.
        message["type"] = kind.section(u'/', 0, 0);
        if (kind.contains(u'/'))
            message["action"] = kind.section(u'/', 1);
        return message;
    }

    // What the user sees, hears and may do, except for the plain line that such a message may add to the chat.
    QStringList picture()
    {
        // The state is flattened into lines of text in a fixed order, so that two rooms can be
        // compared in one go. Whatever a new kind of message could touch has to be added here, or
        // changeNothing can't notice that it changed.
        RoomController &room = world.room;
        RoomSession &session = room.session();
        QStringList all{room.removalNotice(),
                        session.chatTemplate().currentRoomTheme() == roomThemePreset(1) ? "" : "theme",
                        session.speakingTime().talkModeNotice()};
        // Going through QDebug gives numbers, flags and lists one common form. The word in front
        // tells which part differs when a comparison fails.
        const auto add = [&](const char *what, const auto &value) {
            QString text;
            QDebug(&text).noquote().nospace() << what << ' ' << value;
            all << text;
        };
        // Reactions and the marks for read and arrived count as well as the text, so a forged
        // reaction or receipt for Layla's message would show.
        for (const ChatMessage &row : room.chatLog()->chatMessages()) {
            if (row.systemMessageType != "unsigned")
                add("row", QStringList{row.systemMessageType, row.senderIdentity, row.text,
                                       QString::number(row.reactions.size()), row.isRead ? "read" : "",
                                       row.hasArrived ? "there" : ""});
        }
        for (const QString &identity : {world.self.identity, ali, alina, ::staff, guest, root}) {
            // Somebody who isn't in the room gives an empty list, so that being removed or coming
            // in changes the picture too.
            const ParticipantView *view = session.participants().find(identity);
            add("person", view ? QStringList{identity, QString::number(view->stageMarker), view->status,
                                             view->avatarUrl, QString::number(view->role)}
                               : QStringList());
            // The four mutes of a person count as one here. Layla's own are listed one by one
            // further down.
            add("mutes", view && (view->chatMuted || view->micMuted || view->cameraMuted || view->privateMuted));
            add("away", session.audioTransitions().isInAudioTransition(identity));
        }
        add("in the room", room.isInRoom());
        add("rights", session.localUser().memberPermissions().toInt());
        // The end is compared along with the flag, since a mute that is merely made longer or
        // shorter stays on. A new entry in MuteStatus::kinds is covered without a change here.
        for (const auto &kind : MuteStatus::kinds)
            add("muted", QStringList{(session.mutes().own().*kind.mute).isOn ? "on" : "",
                                     (session.mutes().own().*kind.mute).expiresAt.toString()});
        add("stage", session.floor().speakers());
        add("time", session.speakingTime().speakingTurnSecondsLeft());
        add("dialogs", dialogs.shown);
        add("sounds", world.player.played);
        add("notice", notices.isVisible() ? notices.text() : "");
        add("poll", polls.poll()->question() + (polls.poll()->canVote() ? " open" : "") +
                        QString::number(polls.poll()->totalVoters()));
        add("quiz", int(quiz.player()->panel()));
        // A balance that isn't known gives -1, which keeps it apart from an empty wallet with 0.
        add("wallet", gifts.wallet.sendBalance().value_or(-1));
        add("gifts", GiftParts::rows(room));
        add("conversations", conversations().unreadCount());
        add("asks for the camera", session.cameraViewers().cameraViewRequests()->identities());
        return all;
    }

    void receive(const QJsonObject &message, const QString &topic, const QString &sender = {})
    {
        // Settling lets the questions that a message sets off, and their answers, take effect
        // before anybody looks. A test that needs a burst without pauses calls world.media()
        // directly.
        world.media().receive(message, topic, sender);
        RoomWorld::settle();
    }

    qint64 own = 0; // the message that Layla has written
};

using Change = std::function<void(BusyRoom &)>;

} // namespace

// Qt Test runs the slots in the order of their declaration on one object.
// areSeenWhenSomebodySignsThem relies on this: it judges what all rows of changeNothing have
// collected, so it has to stay behind it and can't pass when run alone.
class UnsignedMessagesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void changeNothing_data()
    {
        QTest::addColumn<QStringList>("topics");
        // The rows come from the program's own table, so a new kind is tested as soon as it is
        // entered there. The name of the row is the kind itself, which the test reads back with
        // currentDataTag().
        for (const auto &[name, kind] : MessageKind::all().asKeyValueRange())
            QTest::newRow(qUtf8Printable(name)) << kind.topics + kind.alsoTakenFrom;
    }
    void changeNothing()
    {
        QFETCH(QStringList, topics);
        const QString kind = QTest::currentDataTag();
        // Both rooms go through the same start, but the twin never gets a message. Comparing with
        // it, and not with an earlier picture, leaves out what changes merely because time passes.
        BusyRoom room, twin;
        // The second look, ten seconds later, finds effects that come with a delay. Both clocks
        // have to move by the same time, or the rooms would differ for that reason alone.
        const auto isLikeTwin = [&] {
            if (room.picture() != twin.picture())
                return false;
            room.world.clock.advance(10s);
            twin.world.clock.advance(10s);
            return room.picture() == twin.picture();
        };
        // Each topic gets the message three times, and each time it claims to be about or from
        // somebody else: Ali, who is on the stage, Layla herself and a third identity.
        for (const QString &topic : std::as_const(topics)) {
            for (const QString &speaker : {ali, room.world.self.identity, QString("user_6_77")})
                room.receive(room.evil(kind, speaker), topic);
        }
        const bool isUnchanged = isLikeTwin();
        // isLikeTwin stops at the first difference and leaves both rooms as they are, so the
        // pictures still differ here and QCOMPARE can report where.
        if (!isUnchanged)
            QCOMPARE(room.picture(), twin.picture());

        // The same message, signed by somebody who may send it, does have an effect.
        for (const QString &sender : {ali, ::staff, root})
            room.receive(room.evil(kind, sender), topics.first(), sender);
        // Leaving no trace even when signed isn't a failure of this row. The kind is noted, and
        // the next test compares the whole collection with the list of those known to do so.
        if (isLikeTwin())
            m_unseen << kind;
    }
    // Most of those that still change nothing only make the program ask the service. Some are for staff only.
    void areSeenWhenSomebodySignsThem()
    {
        m_unseen.removeIf([](const QString &kind) { return kind.startsWith("camera_view"); }); // all cameras are off
        // Sorting makes the result independent of the order in which the table lists the kinds.
        m_unseen.sort();
        QCOMPARE(m_unseen,
                 QStringList({"admin_broadcast", "admin_notification", "answer_count_update", "auto_run_started",
                              "competition_ended", "competition_started", "final_results", "floor/request_profile",
                              "floor_state", "gift_balance_updated", "private_chat_identity", "question_broadcast",
                              "question_countdown", "question_generating", "question_results", "repeat_missed",
                              "role_change", "rules_change", "voice_complete"}));
    }

    // Each row names a kind, the call it should set off, a new answer to that call, and a check
    // that holds once this answer has been taken over.
    void makeTheProgramAsk_data()
    {
        QTest::addColumn<QString>("kind");
        QTest::addColumn<QString>("topic");
        QTest::addColumn<QString>("call");
        QTest::addColumn<QJsonObject>("answer");
        QTest::addColumn<std::function<bool(BusyRoom &)>>("isShown");
        const auto row = [](const char *kind, const char *topic, const char *call, const QJsonObject &answer,
                            std::function<bool(BusyRoom &)> isShown) {
            QTest::newRow(kind) << kind << topic << call << answer << isShown;
        };
        // The answer grants admin and 0x3ff, while the message claims master and 0x7fffffff. The
        // check for exactly admin and 0x3ff therefore fails if anything is taken from the message.
        const QJsonObject grant{
            {"token", "a.b.c"}, {"identity", layla}, {"tp", roles::admin}, {"member_permissions", 0x3ff}};
        row("floor_state", "floor_state", "floor", {{"speakers", QJsonArray{alina}}},
            [](BusyRoom &room) { return room.world.room.floor()->speakers() == QStringList{alina}; });
        row("floor_control/REVOKE_MIC", "", "floor", {{"speakers", QJsonArray()}},
            [](BusyRoom &room) { return room.world.room.floor()->speakers().isEmpty(); });
        row("talk_mode_change", "", "floor", {{"speakers", QJsonArray{ali}}, {"shared", true}},
            [](BusyRoom &room) { return room.world.room.speakingTime()->isTalkShared(); });
        // This answer has no flags, which means that no mute is left.
        row("floor_control/UNMUTE_CHAT", "", "check_mute_status", {{"success", true}},
            [](BusyRoom &room) { return !room.world.room.mutes()->localChatMuted(); });
        row("role_change", "role_update", "generate_token", grant, [](BusyRoom &room) {
            return room.world.room.localUser()->localRole() == roles::admin &&
                   room.world.room.localUser()->memberPermissions().toInt() == 0x3ff;
        });
        row("floor_control/BAN_DEVICE", "", "generate_token",
            {{"error", "device_banned"}, {"message", "Banned until Monday"}}, [](BusyRoom &room) {
                return !room.world.room.isInRoom() && room.world.room.errorText() == "Banned until Monday";
            });
        row("gift_balance_updated", "gift", "wallet", {{"success", true}, {"send_balance", 30}},
            [](BusyRoom &room) { return room.gifts.wallet.sendBalance() == 30; });
        row("template_update", "floor_control", "get_chat_template", {{"success", true}, {"chat_template", 4}},
            [](BusyRoom &room) { return room.world.room.chatTemplate()->chatTemplateId() == 4; });
        row("competition_ended", "competition", "current", {{"success", true}},
            [](BusyRoom &room) { return !room.quiz.quiz().state().activeCompetition; });
    }
    void makeTheProgramAsk()
    {
        QFETCH(QString, kind);
        QFETCH(QString, topic);
        QFETCH(QString, call);
        QFETCH(QJsonObject, answer);
        QFETCH(std::function<bool(BusyRoom &)>, isShown);
        BusyRoom room;
        // If the check held already, the row would prove nothing.
        QVERIFY(!isShown(room));
        // The constructor of BusyRoom scripts some of the same calls, so the new answer has to be
        // set after it.
        room.world.replies[call] = answer;
        const auto asked = [&] { return room.world.calls.count(call); };
        const auto before = asked();
        // A hundred messages arrive before anything settles, and they have to share one question
        // instead of asking a hundred times.
        for (int i = 0; i < 100; ++i)
            room.world.media().receive(room.evil(kind), topic);
        const auto once = asked() - before;
        QVERIFY(once >= 1 && once <= 2); // two parts of the program may ask for the same
        RoomWorld::settle();
        QVERIFY(isShown(room));
    }

    // Anybody can claim that something has changed, again and again, and each program in the room would ask.
    void makeTheProgramAskLessAndLessWhenTheyAreWrong()
    {
        BusyRoom room;
        // One false claim arrives in each second. The result counts the new questions alone,
        // without those from before.
        const auto askedWithin = [&](std::chrono::seconds time) {
            const auto before = room.world.calls.count("generate_token");
            for (int second = 0; second < time.count(); ++second) {
                room.receive({{"type", "role_change"}}, "role_update");
                room.world.clock.advance(1s);
            }
            return room.world.calls.count("generate_token") - before;
        };
        // The second span follows the first in the same room: 60 claims may lead to 5 questions,
        // and the next 600 to no more than 10, so the pauses have to grow.
        QVERIFY(askedWithin(60s) <= 5);
        QVERIFY(askedWithin(600s) <= 10);
        // After two quiet minutes the very next claim is asked about at once, so a true one isn't
        // held up for good.
        room.world.clock.advance(2min);
        QCOMPARE(askedWithin(1s), 1);
    }

    // When a message concerns one member, the programs of the others don't ask the service.
    void aboutOthersAskNothing()
    {
        BusyRoom room;
        // This copy is taken after the room has been set up. Comparing all calls with it catches a
        // question of whatever kind.
        const auto calls = room.world.calls;
        for (const char *kind : {"floor_control/KICK", "floor_control/MUTE_ALL"})
            room.receive({{"type", "floor_control"}, {"action", QString(kind).section(u'/', 1)}, {"target", ali}}, "");
        room.receive({{"type", "role_change"}, {"target_identity", ali}, {"target_user_id", 2}}, "role_update");
        room.receive({{"type", "gift_balance_updated"}, {"user_id", 2}, {"send_balance", 5}}, "gift");
        QCOMPARE(room.world.calls, calls);
    }

    // The text may be shown, but marked as without a sender, on one line and without its picture.
    // Of 100 such messages 5 rows are kept, beginning with the first, so nobody can flood the chat
    // this way.
    void areShownAsWhatTheyAre()
    {
        BusyRoom room;
        for (int i = 0; i < 100; ++i)
            room.receive({{"type", "admin_broadcast"},
                          {"text", QString("Closing\nsoon %1").arg(i)},
                          {"imageUrl", "https://a.example/x.png"}},
                         "floor_control");
        QList<ChatMessage> notices = room.rows();
        notices.removeIf([](const ChatMessage &row) { return row.systemMessageType != "unsigned"; });
        QCOMPARE(notices.size(), 5);
        QCOMPARE(notices[0].text, "A notice without a sender: Closing soon 0");
        QCOMPARE(notices[0].imageUrl, "");
    }

private:
    // Filled by changeNothing, one row after another, and read by areSeenWhenSomebodySignsThem.
    QStringList m_unseen;
};

// No window is needed, so the tests run without a display. The moc file has to be included below,
// because the class with Q_OBJECT is declared in this source file.
QTEST_GUILESS_MAIN(UnsignedMessagesTest)
#include "test_unsigned_messages.moc"
