// The present room's chat for the views and for other features. Its parts are made with the room's session and deleted
// with it; outside of rooms they are empty.
#pragma once

#include "chat/Announcements.h"
#include "chat/ChatFeed.h"
#include "chat/IncomingChat.h"
#include "chat/Stickers.h"
#include "chat/VoiceNotes.h"
#include "room/Stay.h"

class Chat : public QObject, public AppWide<Chat>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(ChatFeed *feed READ feed NOTIFY roomChanged)
    Q_PROPERTY(Conversations *conversations READ conversations NOTIFY roomChanged)
    Q_PROPERTY(OutgoingChat *outgoing READ outgoing NOTIFY roomChanged)
    Q_PROPERTY(Stickers *stickers READ stickers NOTIFY roomChanged)
    Q_PROPERTY(ChatPrivacy *privacy READ privacy CONSTANT)

public:
    Chat(const ChatNeeds &needs, RoomController &room);

    ChatFeed *feed() const { return &m_parts->feed; }
    Conversations *conversations() const { return &m_parts->conversations; }
    OutgoingChat *outgoing() const { return &m_parts->outgoing; }
    Stickers *stickers() const { return &m_parts->stickers; }
    VoiceNotes &voiceNotes() const { return m_parts->voiceNotes; }
    Announcements &announcements() const { return m_parts->announcements; }
    ChatPrivacy *privacy() const { return &m_needs.privacy; }

    // Whether the user is working in the program's window. Only then do new messages in the open chat count as read.
    void setWindowActive(bool active);

    int unseenCount() const { return m_parts->conversations.unseenCount(); }

    // A guest has just signed in with this account, and comes back into the room under it. His private talks and what he
    // has typed go along.
    void takeAlong(qint64 account);

Q_SIGNALS:
    void roomChanged();
    void unseenCountChanged();
    void pictureDeleted(const QString &address); // so nothing of it may stay on this computer

private:
    struct Parts {
        Parts(const ChatNeeds &needs, RoomSession &session, OutgoingChat::Drafts &drafts);

        Deliveries deliveries;
        Conversations conversations;
        ChatFeed feed;
        IncomingChat incoming;
        OutgoingChat outgoing;
        Stickers stickers;
        VoiceNotes voiceNotes;
        Announcements announcements;
    };

    std::unique_ptr<Parts> begin(RoomSession &session);

    const ChatNeeds m_needs;
    RoomController &m_room;
    bool m_isWindowActive = true;
    using Place = std::pair<qint64, qint64>; // account and room
    struct Luggage {
        Place to;
        QString formerIdentity;
        QList<ChatMessage> messages;
        QList<PrivateConversation> talks;
        QString openPeer;
    };
    std::map<Place, OutgoingChat::Drafts> m_drafts; // unsent texts
    std::optional<Luggage> m_luggage;
    const Stay<Parts> m_parts;
};
