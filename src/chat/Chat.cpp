#include "Chat.h"

Chat::Stay::Stay(const ChatServices &services, RoomSession &session)
    : conversations(services, session),
      feed(session.chatLog(), session.participants(), services.privacy.ignoredUsers()),
      incoming(services, session, conversations, guard), outgoing(services, session, conversations, guard),
      announcements(services, session)
{
    QObject::connect(&conversations, &Conversations::openChanged, &feed,
                     [this] { feed.show(conversations.openPeer()); });
}

Chat::Chat(const ChatServices &services, RoomController &room) : m_services(services), m_room(room)
{
    connect(&room, &RoomController::sessionChanged, this, &Chat::enter);
    connect(&services.privacy, &ChatPrivacy::rejectPrivateMessagesChanged, this,
            [this] { m_room.session().ownProfile().publishOwnProfile(); });
    enter();
}

// The old room is still there until the views have turned away from it.
void Chat::enter()
{
    const auto previous = std::exchange(m_stay, std::make_unique<Stay>(m_services, m_room.session()));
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
