#include "Chat.h"

Chat::Parts::Parts(const ChatNeeds &needs, RoomSession &session, OutgoingChat::Drafts &drafts)
    : deliveries(needs, session), conversations(needs, session),
      feed(session.chatLog(), session.participants(), session.names(), needs.privacy.ignoredUsers()),
      incoming(needs, session, conversations, deliveries), outgoing(needs, session, conversations, drafts),
      stickers(needs, session, conversations, outgoing), voiceNotes(needs, session, incoming, outgoing),
      announcements(needs, session)
{
    QObject::connect(&conversations, &Conversations::openChanged, &feed,
                     [this] { feed.show(conversations.openPeer()); });
}

Chat::Chat(const ChatNeeds &needs, RoomController &room)
    : m_needs(needs), m_room(room), m_parts(
                                        room, [this](RoomSession &session) { return begin(session); },
                                        [this] {
                                            Q_EMIT roomChanged();
                                            Q_EMIT unseenCountChanged();
                                        })
{
    // The others read in his profile whether they can write to him.
    connect(&needs.privacy, &ChatPrivacy::rejectPrivateMessagesChanged, this,
            [this] { m_room.session().ownProfile().publishOwnProfile(); });
}

std::unique_ptr<Chat::Parts> Chat::begin(RoomSession &session)
{
    const RoomJoin &join = session.localUser().join();
    auto parts = std::make_unique<Parts>(m_needs, session, m_drafts[{join.account.id, join.roomNumber}]);
    parts->conversations.setWindowActive(m_isWindowActive);
    connect(&parts->conversations, &Conversations::changed, this, &Chat::unseenCountChanged);
    return parts;
}

void Chat::setWindowActive(bool active)
{
    m_isWindowActive = active;
    conversations()->setWindowActive(active);
}
