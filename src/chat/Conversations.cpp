#include "Conversations.h"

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

    const Participants &people = session.participants();
    connect(&people, &Participants::dataChanged, this, &Conversations::showPeers);
    connect(&people, &Participants::rowsInserted, this, &Conversations::showPeers);
    connect(&people, &Participants::rowsRemoved, this, &Conversations::showPeers);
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

bool Conversations::canOpenPrivateChatWith(const QString &peer) const
{
    return has(peer) || !m_session.participants().rejectsPrivate(peer);
}

bool Conversations::ensureMayWriteTo(const QString &peer) const
{
    return ensureMember() && ensureMayOpen(peer);
}

// Agreed: in a conversation that has begun the user can go on, even when staff have muted his private chat.
bool Conversations::ensureMayOpen(const QString &peer) const
{
    const LocalUser &user = m_session.localUser();
    if (has(peer))
        return true;
    if (!ensureMember())
        return false;
    if (m_session.mutes().localPrivateMuted()) {
        m_needs.refuse("error.private_chat_muted");
        return false;
    }
    if (user.privateChatMembersOnly() && user.localRole() < roles::member) {
        m_needs.refuse("error.private_chat_members_only");
        return false;
    }
    if (!canOpenPrivateChatWith(peer)) {
        m_asking.restart(
            [dialogs = &m_needs.dialogs]() -> Task<> { co_await dialogs->showAppDialog("NoPrivateChatDialog"); });
        return false;
    }
    return true;
}

void Conversations::openPrivateChat(const QString &peer)
{
    if (peer.isEmpty() || peer == m_session.localUser().localIdentity() || !ensureMayOpen(peer))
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
    if (const int row = rowOf(peer); row >= 0) {
        beginRemoveRows({}, row, row);
        m_conversations.removeAt(row);
        endRemoveRows();
        Q_EMIT changed();
    }
    m_session.chatLog().removeAll(
        [&](const ChatMessage &message) { return message.isPrivate && message.peer() == peer; });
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
    if (!m_needs.privacy.readReceipts())
        return;
    m_session.chatLog().change(message.id, [](ChatMessage &read) { read.isRead = true; });
    m_session.messages().send({{"type", "read_receipt"},
                               {"messageId", message.id},
                               {"recipientIdentity", message.senderIdentity},
                               {"ts", m_needs.clock.msSinceEpoch()}},
                              {message.senderIdentity});
}
