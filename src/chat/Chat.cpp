#include "Chat.h"

Chat::Stay::Stay(const ChatNeeds &needs, RoomSession &session)
    : outbox(needs, session, guard), conversations(needs, session, outbox),
      feed(session.chatLog(), session.participants(), session.names(), needs.privacy.ignoredUsers()),
      incoming(needs, session, conversations, guard), outgoing(needs, session, conversations, guard, outbox),
      announcements(needs, session)
{
    QObject::connect(&conversations, &Conversations::openChanged, &feed,
                     [this] { feed.show(conversations.openPeer()); });
}

Chat::Chat(const ChatNeeds &needs, RoomController &room) : m_needs(needs), m_room(room)
{
    connect(&room, &RoomController::sessionChanged, this, &Chat::enter);
    connect(&needs.privacy, &ChatPrivacy::rejectPrivateMessagesChanged, this,
            [this] { m_room.session().ownProfile().publishOwnProfile(); });
    enter();
}

// The old room is still there until the views have turned away from it.
void Chat::enter()
{
    const auto previous = std::exchange(m_stay, std::make_unique<Stay>(m_needs, m_room.session()));
    m_stay->conversations.setWindowActive(m_isWindowActive);
    connect(conversations(), &Conversations::changed, this, &Chat::unseenCountChanged);
    Q_EMIT roomChanged();
    Q_EMIT unseenCountChanged();
}

void Chat::setWindowActive(bool active)
{
    m_isWindowActive = active;
    conversations()->setWindowActive(active);
}
