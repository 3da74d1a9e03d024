// The chat that a user finds again after an older version has stored it and restarted for its sound.
#include "ChatWorld.h"
#include "base/Assets.h"
#include "chat/SavedRoomChat.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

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
        QTest::newRow("in time") << Clock::Duration(24'900ms) << qint64(77) << true << true;
        QTest::newRow("too late") << Clock::Duration(25'100ms) << qint64(77) << true << false;
        QTest::newRow("another room") << Clock::Duration(0) << qint64(78) << true << false;
        QTest::newRow("entered by himself") << Clock::Duration(0) << qint64(77) << false << false;
    }
    void isThereAgain()
    {
        QFETCH(Clock::Duration, age);
        QFETCH(qint64, room);
        QFETCH(bool, rejoinsAfterRestart);
        ChatWorld before;
        before.say(ali, "hello");
        before.receive(alina, {{"type", "reaction"}, {"messageId", before.lastId}, {"emoji", "❤️"}});
        before.sayPrivately(ali, "between us");
        const auto note = QVariant::fromValue(VoiceNote{"0000ftyp", 900});
        before.world.room.chatLog()->append({.id = 5, .senderIdentity = alina, .data = note});
        before.conversations().openPrivateChat(ali);

        RoomWorld after;
        SavedRoomChatState state{.roomNumber = room,
                                 .savedAtMs = after.clock.msSinceEpoch() - age.count(),
                                 .currentPrivateChatIdentity = ali,
                                 .messages = before.world.room.chatLog()->chatMessages(),
                                 .conversations = {before.conversations().open()}};
        const QByteArray text = encodeJson(savedChatStateToJson(state));
        after.preferences.write("audio_transition_chat_cache_v1", QString::fromUtf8(text));
        ChatPrivacy privacy{after.preferences, after.ignored};
        Chat chat({after.ui, after.settings, after.sounds, privacy, after.api, after.session}, after.room);
        const SavedRoomChat saved(after.clock, after.preferences, after.room, chat);
        QVERIFY(!after.preferences.text("audio_transition_chat_cache_v1"));

        after.rooms.guest = after.self;
        after.flows.run(
            [&]() -> Task<> { co_await after.room.connectToRoom("Layla", "Majlis", 77, rejoinsAfterRestart); });
        after.clock.advance(1s);
        QVERIFY(after.room.isInRoom());
        QTEST(chat.conversations()->openPeer() == ali, "isThere");
        QTEST(after.room.chatLog()->chatMessages().size() == state.messages.size(), "isThere");
        for (const ChatMessage &message : after.room.chatLog()->chatMessages()) {
            const ChatMessage known = *before.world.room.chatLog()->find(message.id);
            QCOMPARE(message.text, known.text);
            QCOMPARE(message.peer(), known.peer());
            QCOMPARE(message.isPrivate, known.isPrivate);
            QCOMPARE(message.data.value<VoiceNote>(), known.data.value<VoiceNote>());
            QCOMPARE(message.reactions.size(), known.reactions.size());
        }
    }

    void isForgottenWhenItCannotBeRead()
    {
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
