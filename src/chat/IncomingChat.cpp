#include "IncomingChat.h"

#include "base/ChatText.h"
#include "base/Colors.h"
#include "base/Times.h"
#include "chat/ChatLinks.h"
#include "chat/Mentions.h"

using namespace std::chrono_literals;

IncomingChat::IncomingChat(const ChatNeeds &needs, RoomSession &session, Conversations &conversations,
                           Deliveries &deliveries)
    : m_needs(needs), m_session(session), m_log(session.chatLog()), m_conversations(conversations),
      m_deliveries(deliveries), m_guard(needs.clock)
{
    const auto on = [&](const QString &type, void (IncomingChat::*read)(const RoomMessage &)) {
        session.messages().on(type, [this, read](const RoomMessage &message) { (this->*read)(message); });
    };
    on("chat", &IncomingChat::receiveChatMessage);
    on("clear_all_messages", &IncomingChat::clearAll);
    on("delete_message", &IncomingChat::deleteMessage);
    on("read_receipt", &IncomingChat::markRead);
    on("reaction", &IncomingChat::react);
    connect(&session.connection(), &RoomConnection::stateChanged, this, &IncomingChat::noteBreak);
    connect(&session.connection(), &RoomConnection::reconnected, this, &IncomingChat::tellGap);
}

// Somebody may have written and left while the connection was broken, so who is there afterwards says nothing. And what is
// written at its end can arrive a moment before it counts as restored.
void IncomingChat::noteBreak()
{
    const RoomConnection &connection = m_session.connection();
    if (connection.isConnected())
        return;
    m_hadCompany |= !connection.others().isEmpty();
    if (connection.wasConnected() && !m_lastBefore && !m_log.chatMessages().isEmpty())
        m_lastBefore = m_log.chatMessages().last().id;
}

// Others' messages during a broken connection are lost, so a line in the chat tells of the gap. Breaks of up to three
// seconds aren't worth a line, unless the old connection has been given up: then earlier messages are lost, too. A
// connection from a new network often breaks once more at once, and nobody has written since the line before.
void IncomingChat::tellGap(bool isNewRoom)
{
    const RoomConnection &connection = m_session.connection();
    const qint64 lastBefore = std::exchange(m_lastBefore, 0);
    if (!connection.wasBroken())
        return;
    m_guard.expectMissed();
    const bool isShort = m_needs.clock.elapsed() - connection.brokenSince() <= 3s;
    const bool hadCompany = std::exchange(m_hadCompany, false) || !connection.others().isEmpty();
    if ((isShort && !isNewRoom && !connection.media()->hasBegunAnew()) || !hadCompany)
        return;
    const QList<ChatMessage> &rows = m_log.chatMessages();
    if (isShort && !rows.isEmpty() && rows.last().systemMessageType == "gap")
        return;
    // The empty identity stands for the public chat. The members with whom the user has a conversation follow.
    QStringList peers{QString()};
    for (const ChatMessage &message : rows) {
        if (message.isPrivate && !peers.contains(message.peer()))
            peers << message.peer();
    }
    for (const QString &peer : std::as_const(peers)) {
        ChatMessage line = m_log.newSystemMessage(m_needs.text("chat.interrupted"), "gap");
        line.isLocal = line.isPrivate = !peer.isEmpty(); // a local row belongs to the conversation with its receiver
        line.recipientIdentity = peer;
        m_log.append(line, lastBefore);
    }
}

void IncomingChat::receiveChatMessage(const RoomMessage &message)
{
    const bool isPrivate = message.content.truth("private");
    const QString raw = message.content.text("text");
    // This is an order, so it also counts when its sender is muted, or ignored by the user.
    if (!isPrivate && (isClearAllMarker(raw) || message.content.truth(clearsChat))) {
        if (message.isFromStaff && !message.isCopy)
            clearAll(message);
        return;
    }
    const qint64 id = message.content.integer("messageId");
    if (!takes(message.sender, id, isPrivate) || message.isCopy)
        return;
    if (message.content.text("action") == "profile_view")
        return receiveProfileView(message);

    const QString text = sanitizeChatText(removeLoneSurrogates(raw));
    const QString picture = pictureOf(message);
    if ((text.isEmpty() && picture.isEmpty()) || countRealEmoji(text) > mostEmoji)
        return;
    const qint64 color = message.content.integer("textColor", -1);
    ChatMessage row = newRow(message, id, isPrivate);
    row.text = replaceEmoticonsWithEmoji(text);
    row.imageUrl = picture;
    row.isSticker = message.content.truth("isSticker");
    row.mentions = text.contains(u'@') ? mentionedNames(text, m_session.names().all()) : QStringList();
    row.mentionsMe = row.mentions.contains(sanitizeSingleLine(m_session.localUser().displayName()));
    row.textColor = color < 0 ? QColor() : legibleTextColor(QColor::fromRgba(QRgb(color)));
    row.quotedMessage = findQuoted(message);
    append(row, text.isEmpty() ? picture : text);
}

ChatMessage IncomingChat::newRow(const RoomMessage &message, qint64 id, bool isPrivate) const
{
    const qint64 now = m_needs.clock.msSinceEpoch();
    const qint64 age = message.age.count(); // which doesn't depend on the sender's clock
    const qint64 sentAt = age > 0 ? now - age : message.content.integer("ts", now);
    const ParticipantView *sender = m_session.participants().find(message.sender);
    return {.id = id > 0 ? id : m_log.newId(),
            .senderLabel = labelOf(message),
            .timestampMs = sentAt > 0 && sentAt < latestTime ? sentAt : now,
            .isLate = age > 0,
            .senderIdentity = message.sender,
            .senderRole = m_session.roles().participantRole(message.sender),
            .senderHearsNothing = sender && sender->roomAudioOff,
            .isPrivate = isPrivate};
}

void IncomingChat::append(const ChatMessage &row, const QString &mark)
{
    if (!m_guard.passesChatFloodGuard(row.senderIdentity, mark, row.timestampMs) || !m_log.append(row))
        return;
    if (row.isPrivate)
        m_deliveries.confirm(row.senderIdentity, row.id);
    alert(row);
}

// Whoever is ignored or blocked gets his tick all the same, as he isn't to notice it. And what is already here comes again
// when its sender has missed the confirmation.
bool IncomingChat::takes(const QString &sender, qint64 id, bool isPrivate)
{
    const bool isKnown = id > 0 && m_log.isIdTaken(id);
    if (isPrivate && (isKnown || isShutOut(sender, isPrivate)))
        m_deliveries.confirm(sender, id);
    return !isKnown && !isUnwanted(sender, isPrivate);
}

bool IncomingChat::isShutOut(const QString &sender, bool isPrivate) const
{
    return m_needs.privacy.isUserIgnored(sender) || (isPrivate && m_needs.privacy.isPrivateChatBlocked(sender));
}

// Messages without a sender are dropped, too: the service itself writes none of this kind.
bool IncomingChat::isUnwanted(const QString &sender, bool isPrivate) const
{
    return sender.isEmpty() || isShutOut(sender, isPrivate) || m_session.mutes().of(sender).chat.isOn ||
           (isPrivate && !m_conversations.mayReceiveFrom(sender));
}

// Only members with an account may show pictures. Addresses of files on this computer are refused.
QString IncomingChat::pictureOf(const RoomMessage &message) const
{
    const ParticipantView *sender = m_session.participants().find(message.sender);
    const QString address = message.content.text("imageUrl");
    return sender && sender->isRegistered() && isPictureAddress(address) ? address : QString();
}

// The quoted text is taken from this program's own chat, not from the message, which could claim anything. Private
// messages are quoted only between the two who wrote them.
QuotedMessage IncomingChat::findQuoted(const RoomMessage &message) const
{
    const qint64 id = message.content.value("quotedMessage")["messageId"].toInteger();
    const ChatMessage *quoted = id > 0 ? m_log.find(id) : nullptr;
    const bool isKnown =
        quoted && (!quoted->isPrivate || (message.content.truth("private") && quoted->peer() == message.sender));
    return isKnown ? quoted->quote() : QuotedMessage();
}

QString IncomingChat::labelOf(const RoomMessage &message) const
{
    return m_session.names().participantDisplayLabel(message.sender, message.senderName);
}

void IncomingChat::alert(const ChatMessage &message)
{
    const bool isHeard = m_conversations.isWindowActive() || !m_needs.settings.silentPrivateAlerts();
    if (message.mentionsMe) {
        if (!message.isPrivate && !m_conversations.isWindowActive())
            m_conversations.addUnseenMention();
        if (isHeard)
            m_needs.sounds.playSoundEffect("mention.wav", SoundEffectsPlayer::CallsTheUser);
    }
    if (!message.isPrivate)
        return;
    const QString &peer = message.senderIdentity;
    const bool isSeen = m_conversations.isSeen(peer);
    m_conversations.upsertPrivateConversation(peer, message.senderLabel, message.text, !isSeen);
    if (isSeen)
        m_conversations.sendReadReceipt(message);
    else if (isHeard)
        m_needs.sounds.playSoundEffect("private.mp3", SoundEffectsPlayer::CallsTheUser);
}

// The program of somebody who opens the user's profile tells him (see profile/ProfileDoor.cpp).
void IncomingChat::receiveProfileView(const RoomMessage &message)
{
    const QString name = labelOf(message);
    if (m_guard.passesChatFloodGuard(message.sender, "profile:" + name, m_needs.clock.msSinceEpoch()))
        m_log.addSystemChatMessage(m_needs.text("error.profile_viewed", {{"name", name}}), "profile_view");
}

void IncomingChat::clearAll(const RoomMessage &message)
{
    m_log.clearPublicChatMessages(message.age);
    const QVariantMap values{{"name", labelOf(message)}};
    m_log.addSystemChatMessage(m_needs.text("error.messages_cleared_by", values), "system");
}

void IncomingChat::deleteMessage(const RoomMessage &message)
{
    const qint64 id = message.content.integer("messageId");
    const ChatMessage *found = m_log.find(id);
    if (!found) {
        if (message.isFromStaff)
            m_log.remove(id); // keeps it out if it arrives only later
        return;
    }
    const ChatMessage deleted = *found;
    const bool isOwn = !message.sender.isEmpty() && deleted.senderIdentity == message.sender;
    if (!isOwn && !message.isFromStaff)
        return;
    m_log.remove(id);
    if (!isOwn && !deleted.isPrivate) {
        const QVariantMap values{{"deleter", labelOf(message)}, {"sender", deleted.senderLabel}};
        m_log.addSystemChatMessage(m_needs.text("error.message_deleted_by", values), "admin_alert");
    }
}

void IncomingChat::markRead(const RoomMessage &message)
{
    m_log.change(message.content.integer("messageId"),
                 [&](ChatMessage &read) { read.isRead |= read.isLocal && read.recipientIdentity == message.sender; });
}

void IncomingChat::react(const RoomMessage &message)
{
    const QString emoji = sanitizeShortName(message.content.text("emoji"));
    // A muted member can still react. With words instead of an emoji he could go on talking.
    if (!isSingleEmoji(emoji) || message.sender.isEmpty())
        return;
    m_log.change(message.content.integer("messageId"), [&](ChatMessage &one) {
        if (!one.isPrivate || one.peer() == message.sender)
            applyMessageReaction(one, emoji, message.sender);
    });
}

void applyMessageReaction(ChatMessage &message, const QString &emoji, const QString &member)
{
    const auto given = std::find_if(message.reactions.begin(), message.reactions.end(),
                                    [&](const MessageReaction &one) { return one.emoji == emoji; });
    if (given != message.reactions.end() && given->members.contains(member))
        return;
    for (MessageReaction &reaction : message.reactions)
        reaction.members.removeAll(member);
    if (given != message.reactions.end())
        given->members << member;
    else
        message.reactions << MessageReaction{emoji, {member}};
    message.reactions.removeIf([](const MessageReaction &one) { return one.members.isEmpty(); });
}
