/*
 * Builds the parts of the chat for each room session and connects them with what must outlast a
 * session: drafts, the window's state and the luggage of a guest who signs in. takeAlong() packs
 * the luggage from the guest's session, and begin() unpacks it when the session for the same
 * account and room starts.
 */
#include "Chat.h"

// Members are made in the order in which the header declares them. Parts that get others by
// reference, such as incoming and stickers, must therefore stay declared after them.
Chat::Parts::Parts(const ChatNeeds &needs, RoomSession &session, OutgoingChat::Drafts &drafts)
    : deliveries(needs, session), conversations(needs, session),
      feed(session.chatLog(), session.participants(), session.names(), needs.privacy.ignoredUsers()),
      incoming(needs, session, conversations, deliveries), outgoing(needs, session, conversations, drafts),
      stickers(needs, session, conversations, outgoing), voiceNotes(needs, session, incoming, outgoing),
      announcements(needs, session)
{
    // The feed doesn't follow the conversations by itself: it is told here which talk is open, and
    // sifts its rows again when conversations move.
    QObject::connect(&conversations, &Conversations::openChanged, &feed,
                     [this] { feed.show(conversations.openPeer()); });
    QObject::connect(&conversations, &Conversations::moved, &feed, &ChatFeed::sift);
}

// m_parts must stay the last member, because begin() uses the drafts, the luggage and the window's
// state, which have to exist by then.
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
    // The parts keep working on the entry in m_drafts itself, so unsent texts outlive the session.
    // References into a std::map stay valid when other entries are added.
    auto parts = std::make_unique<Parts>(m_needs, session, m_drafts[{join.account.id, join.roomNumber}]);
    parts->conversations.setWindowActive(m_isWindowActive);
    connect(&parts->conversations, &Conversations::changed, this, &Chat::unseenCountChanged);
    connect(&parts->conversations, &Conversations::pictureDeleted, this, &Chat::pictureDeleted);
    // Luggage for another account or room stays where it is. The exchange empties m_luggage, so
    // that it is unpacked only once.
    if (m_luggage && m_luggage->to == Place(join.account.id, join.roomNumber)) {
        const auto luggage = std::exchange(m_luggage, std::nullopt);
        for (const ChatMessage &message : luggage->messages)
            session.chatLog().append(message);
        parts->conversations.restore(luggage->talks, luggage->openPeer);
        // Once he is in. After later breaks the others drop it.
        Conversations *talks = &parts->conversations;
        connect(&session.connection(), &RoomConnection::becameKnown, talks,
                [talks, former = luggage->formerIdentity] { talks->tellFormerIdentity(former); });
    }
    return parts;
}

// Must be called while the guest's session is still the present one, since everything is read from
// it. Only private messages are packed. For a guest with id 5 in room 12 who signs in as 70, the
// drafts of {5, 12} are copied to {70, 12}; the guest's entry stays, as his parts still use it.
void Chat::takeAlong(qint64 account)
{
    RoomSession &session = m_room.session();
    const RoomJoin &join = session.localUser().join();
    const Place to{account, join.roomNumber};
    QList<ChatMessage> messages = session.chatLog().chatMessages();
    messages.removeIf([](const ChatMessage &message) { return !message.isPrivate; });
    m_luggage = {to, session.localUser().localIdentity(), messages, conversations()->all(),
                 conversations()->openPeer()};
    m_drafts[to] = m_drafts[{join.account.id, join.roomNumber}];
    conversations()->tellNextAccount(account);
}

// Remembered as well as passed on, because the parts of the next session start with this value in
// begin().
void Chat::setWindowActive(bool active)
{
    m_isWindowActive = active;
    conversations()->setWindowActive(active);
}
