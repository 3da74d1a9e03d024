// The chat that a user finds again after the program has stored it and restarted for its sound.
#include "ChatWorld.h"
#include "base/Assets.h"
#include "chat/SavedRoomChat.h"
#include "support/Places.h"
#include "support/ScriptedVoice.h"

#include <QTest>

using namespace std::chrono_literals;

// The record as it is stored.
static QJsonObject storedChat(qint64 room, qint64 savedAt)
{
    // The count stored beside the heart is 2, and the test looks for it as the count of the first
    // reaction, not as two reactions.
    const QJsonObject hello{{"id", 1},
                            {"text", "hello"},
                            {"senderIdentity", ali},
                            {"senderTp", roles::member},
                            {"timestampMs", savedAt},
                            {"reactions", QJsonObject{{"❤️", 2}}}};
    // This one is the user's own line to Ali, so its peer must come out as the recipient, not as
    // the sender. The readStatus of 1 has to return as isRead.
    const QJsonObject answer{{"id", 2},
                             {"text", "between us"},
                             {"senderIdentity", layla},
                             {"isLocal", true},
                             {"isPrivate", true},
                             {"recipientIdentity", ali},
                             {"readStatus", 1},
                             {"quotedMessage", QJsonObject{{"messageId", 1}, {"text", "hello"}}}};
    // JSON holds no raw bytes, so the sound is kept as Base64 text and must decode to the same
    // bytes.
    const QJsonObject voice{{"id", 3},
                            {"senderIdentity", alina},
                            {"isVoiceMessage", true},
                            {"voiceDataBase64", QString::fromLatin1(someSound.toBase64())},
                            {"voiceDurationMs", 900}};
    const QJsonObject supporter{{"id", 4},
                                {"systemMessageType", "join_supporter"},
                                {"supporterPresenceName", "Ali"},
                                {"supporterPresenceTier", 1},
                                {"supporterPresenceRank", 3},
                                {"supporterPresencePeriod", "all"}};
    return {{"roomNumber", room},
            {"savedAtMs", savedAt},
            {"currentPrivateChatIdentity", ali},
            {"messages", QJsonArray{hello, answer, voice, supporter}},
            {"conversations", QJsonArray{QJsonObject{{"participantIdentity", ali}, {"participantName", "Ali"}}}}};
}

class SavedRoomChatTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void isThereAgain_data()
    {
        QTest::addColumn<Clock::Duration>("age");
        QTest::addColumn<qint64>("room");
        QTest::addColumn<bool>("rejoinsAfterRestart");
        QTest::addColumn<bool>("isThere");
        // The limit lies between this age and the next one, 24.9 and 25.1 seconds. The second that
        // passes after the entry below must not make the record too old.
        QTest::newRow("in time") << Clock::Duration(24'900ms) << qint64(77) << true << true;
        QTest::newRow("too late") << Clock::Duration(25'100ms) << qint64(77) << true << false;
        QTest::newRow("another room") << Clock::Duration(0) << qint64(78) << true << false;
        // Room and age would do here; the flag alone keeps the chat away.
        QTest::newRow("entered by himself") << Clock::Duration(0) << qint64(77) << false << false;
    }
    void isThereAgain()
    {
        QFETCH(Clock::Duration, age);
        QFETCH(qint64, room);
        QFETCH(bool, rejoinsAfterRestart);
        RoomWorld after;
        // The clock's milliseconds less the age give the moment of saving, so the record has just
        // the row's age until the clock is advanced.
        const QByteArray stored = encodeJson(storedChat(room, after.clock.msSinceEpoch() - age.count()));
        // This has to precede the construction of saved, after which the record must be gone from
        // the preferences, whether or not the row expects the chat back.
        after.preferences.write("audio_transition_chat_cache_v1", QString::fromUtf8(stored));
        ChatPrivacy privacy{after.preferences, after.ignored};
        Chat chat({after.ui, after.settings, after.sounds, privacy, after.api, after.session}, after.room);
        // Declared after the chat and the world it is given, so that it is destroyed before them.
        const SavedRoomChat saved(after.clock, after.preferences, after.room, chat);
        QVERIFY(!after.preferences.text("audio_transition_chat_cache_v1"));

        after.rooms.admitsAs = after.self;
        // The program enters room 77 in every row; what differs is the room in the record.
        after.flows.run(
            [&]() -> Task<> { co_await after.room.connectToRoom("Layla", "Majlis", 77, rejoinsAfterRestart); });
        after.clock.advance(1s);
        QVERIFY(after.room.isInRoom());
        QTEST(chat.conversations()->openPeer() == ali, "isThere");
        QTEST(chat.conversations()->has(ali), "isThere");
        const QList<ChatMessage> &rows = after.room.chatLog()->chatMessages();
        QTEST(rows.size() == 4, "isThere");
        // In the rows that expect no chat the comparison above passes, and the indexing below
        // would run past the end.
        if (rows.size() != 4)
            return;
        QCOMPARE(rows[0].text, "hello");
        QCOMPARE(rows[0].senderRole, roles::member);
        QCOMPARE(rows[0].reactions.value(0).count(), 2);
        QVERIFY(rows[1].isPrivate && rows[1].isRead);
        QCOMPARE(rows[1].peer(), ali);
        QCOMPARE(rows[1].quotedMessage.text, "hello");
        QCOMPARE(rows[2].data.value<VoiceNote>(), (VoiceNote{someSound, 900}));
        QCOMPARE(rows[3].data.value<SupporterPresence>().rank, 3);
    }

    void isForgottenWhenItCannotBeRead()
    {
        // In turn: nothing, broken JSON, a room number of the wrong type, and a message whose text
        // is a number. With each, the record has to be gone once the constructor is done, or the
        // next start would meet it again.
        for (const char *text : {"", "half a fi", R"({"roomNumber": "77"})", R"({"messages": [{"text": 5}]})"}) {
            ChatWorld chat;
            chat.world.preferences.write("audio_transition_chat_cache_v1", QString(text));
            const SavedRoomChat saved(chat.world.clock, chat.world.preferences, chat.world.room, chat.chat);
            QVERIFY(!chat.world.preferences.text("audio_transition_chat_cache_v1"));
        }
    }
};

QTEST_GUILESS_MAIN(SavedRoomChatTest)
#include "test_saved_room_chat.moc"
