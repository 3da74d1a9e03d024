#include "Conversations.h"

#include "base/Identity.h"

#include <QLoggingCategory>

Q_LOGGING_CATEGORY(logTalks, "tavu.room")

Conversations::Conversations(const ChatNeeds &needs, RoomSession &session) : m_needs(needs), m_session(session)
{
    // `open` is a copy of the conversation, so views have to read it again.
    connect(this, &Conversations::changed, this, &Conversations::openChanged);
    connect(&needs.privacy, &ChatPrivacy::changed, this, [this] {
        showPeers();
        if (m_needs.privacy.isUserIgnored(m_openPeer))
            closePrivateChat();
    });

    connect(&session.chatLog(), &ChatLog::removed, this, &Conversations::forget);
    connect(&session.chatLog(), &ChatLog::appended, this, [this](const ChatMessage &row) {
        if (row.isPrivate && row.systemMessageType.isEmpty() && !m_begunBy.contains(row.peer()))
            m_begunBy.insert(row.peer(), row.isLocal ? User : Peer);
    });
    // When the other member comes back, his program doesn't know any more that he has begun the talk.
    connect(&session.connection(), &RoomConnection::participantLeft, this, [this](const MediaParticipant &peer) {
        if (m_begunBy.value(peer.identity) == Peer)
            m_begunBy.remove(peer.identity);
    });
    session.messages().on("private_chat_identity", [this](const RoomMessage &message) { follow(message); });

    const Participants &people = session.participants();
    connect(&people, &Participants::dataChanged, this, &Conversations::showPeers);
    connect(&people, &Participants::rowsInserted, this, &Conversations::showPeers);
    connect(&people, &Participants::rowsRemoved, this, &Conversations::showPeers);
}

// The talks end with the stay, and the user was told that they will be gone.
Conversations::~Conversations()
{
    if (m_isTakenAlong)
        return;
    for (const ChatMessage &message : m_session.chatLog().chatMessages()) {
        if (message.isPrivate && !message.imageUrl.isEmpty())
            Q_EMIT pictureDeleted(message.imageUrl);
    }
}

int Conversations::rowOf(const QString &peer) const
{
    const auto found = std::find_if(m_conversations.begin(), m_conversations.end(),
                                    [&](const PrivateConversation &one) { return one.peerIdentity == peer; });
    return found == m_conversations.end() ? -1 : int(found - m_conversations.begin());
}

int Conversations::unreadCount() const
{
    int count = 0;
    for (const PrivateConversation &conversation : m_conversations)
        count += conversation.unreadCount;
    return count;
}

QVariant Conversations::data(const QModelIndex &index, int role) const
{
    return role == Conversation && checkIndex(index, CheckIndexOption::IndexIsValid)
               ? QVariant::fromValue(m_conversations[index.row()])
               : QVariant();
}

void Conversations::change(int row, const std::function<void(PrivateConversation &)> &edit)
{
    if (row < 0)
        return;
    PrivateConversation edited = m_conversations[row];
    edit(edited);
    if (edited == m_conversations[row])
        return;
    m_conversations[row] = edited;
    Q_EMIT dataChanged(index(row), index(row));
    Q_EMIT changed();
}

void Conversations::removeConversation(int row)
{
    beginRemoveRows({}, row, row);
    m_conversations.removeAt(row);
    endRemoveRows();
    Q_EMIT changed();
}

// Shows the member's present data, or the latest after he has left the room.
void Conversations::showPeer(PrivateConversation &conversation) const
{
    const ParticipantView *peer = m_session.participants().find(conversation.peerIdentity);
    conversation.isOnline = peer;
    conversation.isBlocked = m_needs.privacy.isPrivateChatBlocked(conversation.peerIdentity);
    if (m_needs.privacy.isUserIgnored(conversation.peerIdentity))
        conversation.unreadCount = 0; // messages of ignored members are hidden, so they would stay unread forever
    if (!peer)
        return;
    conversation.peerName = m_session.names().participantDisplayLabel(peer->identity);
    conversation.avatarUrl = peer->avatarUrl;
}

void Conversations::showPeers()
{
    for (int row = 0; row < count(); ++row)
        change(row, [this](PrivateConversation &conversation) { showPeer(conversation); });
    // An open conversation in which nothing has been said yet has no row that could tell of the change.
    if (!m_openPeer.isEmpty() && !has(m_openPeer))
        Q_EMIT openChanged();
}

void Conversations::upsertPrivateConversation(const QString &peer, const QString &name, const QString &lastText,
                                              bool isUnread)
{
    int row = rowOf(peer);
    if (row < 0) {
        PrivateConversation conversation{.peerIdentity = peer, .peerName = name};
        showPeer(conversation);
        beginInsertRows({}, 0, 0);
        m_conversations.prepend(conversation);
        endInsertRows();
    } else if (row > 0) {
        beginMoveRows({}, row, row, {}, 0);
        m_conversations.move(row, 0);
        endMoveRows();
    }
    change(0, [&](PrivateConversation &conversation) {
        conversation.lastText = preview(lastText);
        conversation.unreadCount += isUnread;
    });
}

QString Conversations::preview(const QString &text) const
{
    return text.isEmpty() ? m_needs.text("common.image") : text;
}

// A deleted message can't be read in the list of conversations any more, and doesn't count as unread.
void Conversations::forget(const ChatMessage &deleted)
{
    if (!deleted.isPrivate)
        return;
    QString lastText;
    int later = 0; // how many messages of the other member came after it
    for (const ChatMessage &message : m_session.chatLog().chatMessages()) {
        if (!message.isPrivate || message.peer() != deleted.peer() || !message.systemMessageType.isEmpty())
            continue;
        lastText = preview(message.text);
        later += !message.isLocal && message.id > deleted.id;
    }
    change(rowOf(deleted.peer()), [&](PrivateConversation &conversation) {
        conversation.lastText = lastText;
        if (!deleted.isLocal && later < conversation.unreadCount)
            --conversation.unreadCount;
    });
}

void Conversations::restore(const QList<PrivateConversation> &conversations, const QString &openPeer)
{
    beginResetModel();
    m_conversations = conversations;
    endResetModel();
    setOpenPeer(openPeer);
    Q_EMIT changed();
}

void Conversations::tellNextAccount(qint64 account)
{
    m_isTakenAlong = true;
    tellPeers("next", account);
}

void Conversations::tellPeers(const QString &key, const QJsonValue &who)
{
    for (const PrivateConversation &conversation : std::as_const(m_conversations)) {
        const QString &peer = conversation.peerIdentity;
        if (!m_needs.privacy.isUserIgnored(peer) && !m_needs.privacy.isPrivateChatBlocked(peer))
            m_session.messages().send({{"type", "private_chat_identity"}, {key, who}}, {peer});
    }
}

void Conversations::follow(const RoomMessage &message)
{
    const QString former = message.content.text("former");
    if (message.content.has("next"))
        m_next.insert(message.sender, message.content.integer("next"));
    else if (m_next.contains(former) && userIdFromIdentity(message.sender) == m_next[former])
        move(former, message.sender);
}

// There may be a talk with `to` already, from before he came as a guest. Then both are one.
void Conversations::move(const QString &from, const QString &to)
{
    m_next.remove(from);
    if (const Side begunBy = m_begunBy.take(from); begunBy != Nobody)
        m_begunBy.insert(to, begunBy);
    ChatLog &log = m_session.chatLog();
    const QList<ChatMessage> messages = log.chatMessages();
    for (const ChatMessage &message : messages) {
        if (!message.isPrivate || message.peer() != from)
            continue;
        log.change(message.id,
                   [&](ChatMessage &moved) { (moved.isLocal ? moved.recipientIdentity : moved.senderIdentity) = to; });
    }
    int row = rowOf(from);
    int unread = 0;
    if (const int other = rowOf(to); row >= 0 && other >= 0) {
        const int older = std::max(row, other);
        row = std::min(row, other);
        unread = m_conversations[older].unreadCount;
        removeConversation(older);
    }
    change(row, [&](PrivateConversation &conversation) {
        conversation.peerIdentity = to;
        conversation.unreadCount += unread;
        showPeer(conversation);
    });
    Q_EMIT moved(from, to);
    if (m_openPeer == from)
        setOpenPeer(to);
    if (m_openPeer == to && m_isWindowActive)
        markOpenPrivateChatRead();
}

PrivateConversation Conversations::with(const QString &peer) const
{
    if (const int row = rowOf(peer); row >= 0)
        return m_conversations[row];
    PrivateConversation conversation{.peerIdentity = peer, .peerName = m_session.names().participantDisplayLabel(peer)};
    showPeer(conversation);
    return conversation;
}

// Only members with an account can write privately. Guests are offered to sign in.
bool Conversations::ensureMember() const
{
    const bool isGuest = m_session.localUser().isGuestAccount();
    if (isGuest)
        requestGuestPrompt();
    return !isGuest;
}

void Conversations::requestGuestPrompt() const
{
    m_needs.openers.open("guest_sign_in", {{"feature", memberName(GuestSignInFeature::PrivateChat)}});
}

// The key of the text that says why the user can't write to this member; empty when he can. Whoever has begun a talk gets
// his answers, also from somebody whose private chat staff have muted.
QString Conversations::obstacleTo(const QString &peer) const
{
    const LocalUser &user = m_session.localUser();
    if (m_begunBy.value(peer) == Peer)
        return {};
    if (m_session.mutes().localPrivateMuted())
        return "error.muted_private";
    if (user.privateChatMembersOnly() && user.localRole() < roles::member)
        return "error.private_chat_members_only";
    return m_session.participants().rejectsPrivate(peer) ? "error.user_no_private" : QString();
}

// The same rules from the other side, as the sender's program may not hold to them.
bool Conversations::mayReceiveFrom(const QString &peer) const
{
    return m_begunBy.value(peer) == User ||
           !(m_needs.privacy.rejectPrivateMessages() || m_session.mutes().of(peer).privateChat.isOn ||
             (m_session.localUser().privateChatMembersOnly() &&
              m_session.roles().participantRole(peer) < roles::member));
}

// The reason is told in a dialog: a notice would be missed by somebody who writes on at once, and his private words would
// land in the public chat.
bool Conversations::ensureMayWriteTo(const QString &peer) const
{
    if (!ensureMember())
        return false;
    const QString obstacle = obstacleTo(peer);
    if (!obstacle.isEmpty()) {
        qCInfo(logTalks, "A private chat is refused: %s", qUtf8Printable(obstacle));
        m_asking.restart([dialogs = &m_needs.dialogs, text = m_needs.text(obstacle)]() -> Task<> {
            const QVariantMap values{{"text", text}};
            co_await dialogs->showAppDialog("NoPrivateChatDialog", values);
        });
    }
    return obstacle.isEmpty();
}

// A talk that has begun can always be read.
void Conversations::openPrivateChat(const QString &peer)
{
    if (peer.isEmpty() || peer == m_session.localUser().localIdentity() || !(has(peer) || ensureMayWriteTo(peer)))
        return;
    setOpenPeer(peer);
    markOpenPrivateChatRead();
}

void Conversations::closePrivateChat()
{
    setOpenPeer({});
}

void Conversations::setOpenPeer(const QString &peer)
{
    if (std::exchange(m_openPeer, peer) != peer)
        Q_EMIT openChanged();
}

void Conversations::deletePrivateConversation(const QString &peer)
{
    if (peer == m_openPeer)
        closePrivateChat();
    if (const int row = rowOf(peer); row >= 0)
        removeConversation(row);
    QStringList pictures;
    m_session.chatLog().removeAll([&](const ChatMessage &message) {
        const bool isOfIt = message.isPrivate && message.peer() == peer;
        if (isOfIt && !message.imageUrl.isEmpty())
            pictures << message.imageUrl;
        return isOfIt;
    });
    for (const QString &address : pictures)
        Q_EMIT pictureDeleted(address);
}

void Conversations::setWindowActive(bool active)
{
    m_isWindowActive = active;
    if (!active)
        return;
    markOpenPrivateChatRead();
    if (std::exchange(m_unseenMentions, 0) != 0)
        Q_EMIT changed();
}

void Conversations::addUnseenMention()
{
    ++m_unseenMentions;
    Q_EMIT changed();
}

void Conversations::markOpenPrivateChatRead()
{
    if (m_openPeer.isEmpty())
        return;
    change(rowOf(m_openPeer), [](PrivateConversation &conversation) { conversation.unreadCount = 0; });
    QList<ChatMessage> unread;
    for (const ChatMessage &message : m_session.chatLog().chatMessages()) {
        if (message.isPrivate && !message.isLocal && !message.isRead && message.senderIdentity == m_openPeer)
            unread << message;
    }
    for (const ChatMessage &message : unread)
        sendReadReceipt(message);
}

void Conversations::sendReadReceipt(const ChatMessage &message)
{
    m_session.chatLog().change(message.id, [](ChatMessage &read) { read.isRead = true; });
    if (!m_needs.privacy.readReceipts())
        return; // for good: what is read now isn't reported later, either
    m_session.messages().send({{"type", "read_receipt"},
                               {"messageId", message.id},
                               {"recipientIdentity", message.senderIdentity},
                               {"ts", m_needs.clock.msSinceEpoch()}},
                              {message.senderIdentity});
}
