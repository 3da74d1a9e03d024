// A room's chat without views. The user is Layla; the test plays the other members.
//
//     ChatWorld chat;
//     chat.say(ali, "hello");
//     QCOMPARE(chat.texts(), QStringList{"hello"});
#pragma once

#include "chat/Chat.h"
#include "support/RoomWorld.h"
#include "support/ScriptedDialogs.h"

inline const QString layla = "user_7_77";
inline const QString ali = "user_2_77";
inline const QString alina = "user_3_77";
inline const QString staff = "user_9_77";
inline const QString guest = "guest_5";

// What the service grants her when she has a registered name.
inline const QJsonObject registered{{"registration_type", "R"}};

// What the service tells all of a member. `registration` is "P" or "R", see RoomWorld.h.
inline QString metadata(int role, const QString &registration = {})
{
    const QJsonObject stamp{{"tp", role}, {"RT", registration}, {"is_registered", !registration.isEmpty()}};
    return QString::fromUtf8(encodeJson(stamp));
}

struct ChatWorld {
    explicit ChatWorld(const QJsonObject &grant = {})
    {
        QJsonObject token = world.replies["generate_token"];
        token.insert("success", true);
        for (const QString &key : grant.keys())
            token.insert(key, grant[key]);
        world.replies["generate_token"] = token;
        world.replies["check_mute_status"] = token; // else this answer would lift the mutes of the grant
        const QString member = metadata(roles::member, "R");
        world.enter({{.identity = ali, .name = "Ali", .metadata = member},
                     {.identity = alina, .name = "Alina", .metadata = member},
                     {.identity = staff, .name = "Omar", .metadata = metadata(roles::blueSupervisor, "P")},
                     {.identity = guest, .name = "Guest"}});
        world.media().sent.clear();
    }

    // Advances the clock before each message and gives each another number, so that none is taken for a repetition.
    QJsonObject message(const QString &text, const QJsonObject &extras = {})
    {
        world.clock.advance(std::chrono::seconds(4));
        QJsonObject message{{"type", "chat"}, {"messageId", ++lastId}, {"text", text}, {"private", false}};
        for (const QString &key : extras.keys())
            message.insert(key, extras[key]);
        return message;
    }

    void say(const QString &sender, const QString &text, const QJsonObject &extras = {})
    {
        world.media().receive(message(text, extras), "chat", sender);
    }
    void sayPrivately(const QString &sender, const QString &text) { say(sender, text, {{"private", true}}); }
    void receive(const QString &sender, const QJsonObject &message) { world.media().receive(message, "chat", sender); }

    // The rows that the user sees, the oldest first.
    QList<ChatMessage> rows() const
    {
        QList<ChatMessage> rows;
        const ChatFeed *feed = chat.feed();
        for (int row = feed->rowCount(); row-- > 0;)
            rows << feed->data(feed->index(row), ChatFeed::Message).value<ChatMessage>();
        return rows;
    }
    QStringList texts() const
    {
        QStringList texts;
        for (const ChatMessage &row : rows())
            texts << row.text;
        return texts;
    }

    // Whether the latest notice was the text with this key.
    bool wasTold(const QString &key, const QVariantMap &values = {}) const
    {
        return notices.isVisible() && notices.text() == world.texts.text(key, values);
    }

    Conversations &conversations() { return *chat.conversations(); }
    OutgoingChat &outgoing() { return *chat.outgoing(); }

    RoomWorld world;
    ScriptedDialogs &dialogs = world.dialogs;
    Notices &notices = world.notices;
    Openers &openers = world.openers;
    qint64 lastId = 1000;
    IgnoredUsers &ignored = world.ignored;
    ChatPrivacy privacy{world.preferences, ignored};
    const ChatNeeds needs{world.ui, world.settings, world.sounds, privacy, world.api, world.session};
    Chat chat{needs, world.room};
};
