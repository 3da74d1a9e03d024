/*
 * Takes what the user writes to the other members. submitChatMessage() queues a text with its
 * receiver and quote, sendWaiting() works off the queue one by one, and sendChatMessage() cleans
 * and checks each text, publishes it as JSON and adds its row to the chat only after that has
 * succeeded. A failure moves the whole queue back into the drafts. inputFor() decides whether a
 * conversation can be written to, for the view as well as for the checks. Reactions and deletions
 * change the chat log at once and don't wait for the sending, while clearing the chat for
 * everybody does.
 */
#include "OutgoingChat.h"

#include "base/RemainingTime.h"
#include "chat/IncomingChat.h"
#include "chat/Mentions.h"

using namespace std::chrono_literals;

static constexpr qint64 deletableForMs = 5 * 60'000;

// Lone surrogates go first, so that the other two steps get valid UTF-16.
static QString clean(const QString &text)
{
    return replaceEmoticonsWithEmoji(sanitizeChatText(removeLoneSurrogates(text)));
}

// The Outbox tells a written message by its "type" and finds its row by "messageId". The colour is
// widened to qint64 because an opaque one doesn't fit into an int: white is 0xFFFFFFFF, or
// 4294967295.
static QJsonObject chatMessageToJson(const ChatMessage &message)
{
    QJsonObject json{{"type", "chat"},
                     {"messageId", message.id},
                     {"text", message.text},
                     {"private", message.isPrivate},
                     {"senderName", message.senderLabel},
                     {"senderTp", message.senderRole},
                     {"toLabel", message.isPrivate ? QJsonValue(message.recipientLabel) : QJsonValue()},
                     {"ts", message.timestampMs},
                     {"textColor", qint64(message.textColor.rgba())}};
    if (message.isPrivate)
        json.insert("to", message.recipientIdentity);
    if (!message.imageUrl.isEmpty())
        json.insert("imageUrl", message.imageUrl);
    if (message.isSticker)
        json.insert("isSticker", true);
    const QuotedMessage &quoted = message.quotedMessage;
    if (!quoted.isNone()) {
        json.insert(
            "quotedMessage",
            QJsonObject{{"senderLabel", quoted.senderLabel}, {"text", quoted.text}, {"messageId", quoted.messageId}});
    }
    return json;
}

OutgoingChat::OutgoingChat(const ChatNeeds &needs, RoomSession &session, Conversations &conversations, Drafts &drafts)
    : m_needs(needs), m_session(session), m_conversations(conversations), m_written(needs.clock), m_drafts(drafts)
{
    connect(&conversations, &Conversations::openChanged, this, &OutgoingChat::inputChanged);
    connect(&conversations, &Conversations::openChanged, this, &OutgoingChat::checkReplyTarget);
    connect(&conversations, &Conversations::moved, this, &OutgoingChat::moveDraft);
    connect(&session.chatLog(), &ChatLog::removed, this, &OutgoingChat::checkReplyTarget);
    connect(&session.chatLog(), &ChatLog::thinnedOut, this, &OutgoingChat::checkReplyTarget);
    const auto readMute = [this] {
        Q_EMIT inputChanged();
        m_muted.restart(countDown());
    };
    connect(&session.mutes(), &Mutes::ownChanged, this, readMute);
    // A mute may be in force already, and then its countdown has to start without waiting for a
    // change.
    readMute();
}

OutgoingChat::~OutgoingChat()
{
    // m_drafts belongs to the caller, so texts that are still in the queue outlast this object
    // there. giveBack() also asks m_conversations, which therefore has to live longer than this.
    giveBack();
}

// Keeps the remaining time of the user's mute up to date on the screen.
Task<> OutgoingChat::countDown()
{
    // Ends by itself when the mute is lifted or has no end; readMute starts it again with the next
    // change.
    while (m_session.mutes().own().chat.expiresAt.isValid()) {
        co_await m_needs.clock.sleep(15s);
        Q_EMIT inputChanged();
    }
}

OutgoingChat::Input OutgoingChat::inputFor(const QString &peer) const
{
    // The first reason that applies wins, so a muted user still sees that the other member is
    // offline. An empty peer is the public chat, where only the mute counts.
    if (!peer.isEmpty()) {
        const PrivateConversation conversation = m_conversations.with(peer);
        if (conversation.isBlocked)
            return PeerBlocked;
        if (m_needs.privacy.isUserIgnored(peer))
            return PeerIgnored; // he would never see the answer
        if (!conversation.isOnline)
            return PeerOffline;
        if (m_session.localUser().isGuestAccount())
            return GuestsOnlyRead;
    }
    return m_session.mutes().localChatMuted() ? Muted : Open;
}

QString OutgoingChat::muteRemaining() const
{
    return restrictionRemainingText(m_needs.clock, m_needs.texts, m_session.mutes().own().chat.expiresAt);
}

void OutgoingChat::setReplyTarget(const QuotedMessage &message)
{
    m_replyTarget = message;
    Q_EMIT replyTargetChanged();
}

// The answer is cancelled when its message was deleted, or when it is private and the user has
// opened another conversation.
void OutgoingChat::checkReplyTarget()
{
    if (m_replyTarget.isNone())
        return;
    const ChatMessage *quoted = m_session.chatLog().find(m_replyTarget.messageId);
    if (!quoted || (quoted->isPrivate && quoted->peer() != m_conversations.openPeer()))
        cancelReply();
}

void OutgoingChat::submitChatMessage(const QString &text)
{
    // The length is counted in code points, so an emoji made of one surrogate pair counts once,
    // not twice.
    if (clean(text).isEmpty() || text.toUcs4().size() > longestChatText)
        return; // the field tells by how much it is too long
    const PrivateConversation open = m_conversations.open();
    const Input input = inputFor(open.peerIdentity);
    // A muted user's text is queued like any other: the field is emptied, ensureMaySend() refuses
    // with the reason, and giveBack() returns the text to its draft.
    if (input != Open && input != Muted) // who is muted is told so below
        return; // there is no field any more, and who has written on hasn't seen it
    // Receiver and quote are fixed now, as the user may open another conversation while the text
    // waits. This has to come before cancelReply(), which empties m_replyTarget.
    m_waiting << Draft{.text = text, .quotedMessage = m_replyTarget, .to = open.peerIdentity, .toLabel = open.peerName};
    cancelReply();
    Q_EMIT submitted(text);
    // A running sendWaiting() looks at the queue again after each text, so it also takes this one.
    // A second run would send the first text twice.
    if (!m_submitting.isRunning())
        m_submitting.run(sendWaiting());
}

Task<> OutgoingChat::sendWaiting()
{
    while (!m_waiting.isEmpty()) {
        // With -1s for "never", the first text doesn't wait. Later, a text that comes 0.4 s after
        // the last one was sent waits for another 0.6 s.
        const Clock::Duration since = m_needs.clock.elapsed() - m_lastSubmitAt.value_or(-1s);
        if (since < 1s)
            co_await m_needs.clock.sleep(1s - since);
        // The text stays in the queue until it has been sent, so that giveBack() finds it after a
        // failure, together with those behind it.
        const bool isSent = co_await sendChatMessage(m_waiting.first());
        if (!isSent) {
            giveBack();
            Q_EMIT returned();
            co_return;
        }
        m_waiting.removeFirst();
        m_lastSubmitAt = m_needs.clock.elapsed();
    }
}

// What wasn't sent goes back to where it was written, before what the user has written since.
void OutgoingChat::giveBack()
{
    // Taking the last one first keeps the order, as each text is put in front: with A and B
    // waiting and C in the field's draft, it becomes "B, C" and then "A, B, C", each on its own
    // line. If several have a quote, that of the oldest remains.
    while (!m_waiting.isEmpty()) {
        const Draft draft = m_waiting.takeLast();
        QString &written = m_drafts[draft.to];
        written = written.isEmpty() ? draft.text : draft.text + u'\n' + written;
        if (!draft.quotedMessage.isNone() && draft.to == m_conversations.openPeer())
            setReplyTarget(draft.quotedMessage);
    }
}

void OutgoingChat::moveDraft(const QString &from, const QString &to)
{
    // Waiting texts have to follow as well, or they would be sent to the former identity.
    for (Draft &draft : m_waiting) {
        if (draft.to == from)
            draft.to = to;
    }
    const QString text = m_drafts.take(from);
    if (text.isEmpty())
        return;
    QString &written = m_drafts[to];
    // Unlike in giveBack(), the moved text goes after what is already there. The view is told only
    // if it shows that conversation.
    written = written.isEmpty() ? text : written + u'\n' + text;
    if (to == m_conversations.openPeer())
        Q_EMIT returned();
}

bool OutgoingChat::ensureConnected() const
{
    const bool is = m_session.connection().isConnected();
    if (!is)
        m_needs.refuse("error.room_not_connected");
    return is;
}

// Older programs silently drop a message with more emoji, and count some signs and the parts of joined emoji, too.
bool OutgoingChat::ensureFewEmoji(const QString &text) const
{
    if (countEmojiAsOlderClients(text) <= mostEmoji)
        return true;
    // Finds the cause to name. areEmoji is false when the limit is passed only because signs are
    // counted, too; areMany is false when it is passed only by the parts of joined emoji.
    const bool areEmoji = countRealEmoji(text) > mostEmoji;
    const bool areMany = countShownEmoji(text) > mostEmoji;
    m_needs.refuse(!areEmoji ? "error.max_sign_count"
                   : areMany ? "error.max_emoji_count"
                             : "error.max_joined_emoji",
                   {{"max", QString::number(mostEmoji)}});
    return false;
}

bool OutgoingChat::ensureMaySend(const Draft &draft)
{
    const LocalUser &user = m_session.localUser();
    if (m_session.mutes().localChatMuted()) {
        m_needs.refuse("error.muted_chat");
        return false;
    }
    if (!draft.imageUrl.isEmpty() && !user.hasRegisteredName()) {
        m_needs.refuse("error.images_registered_only");
        return false;
    }
    if (!ensureFewEmoji(draft.text))
        return false;
    if (!draft.to.isEmpty() && !m_conversations.ensureMayWriteTo(draft.to))
        return false;
    // Has to be the last check, because it counts the message: one that is refused for another
    // reason must not use up the allowance. A message without text is compared by its image.
    const bool isSlowEnough = takePace(draft.text.isEmpty() ? draft.imageUrl : draft.text);
    if (!isSlowEnough)
        m_needs.refuse("warning.rate_limited");
    return isSlowEnough;
}

Task<bool> OutgoingChat::sendChatMessage(Draft draft)
{
    // Photos and stickers come here without passing submitChatMessage(), so the cleaning can't be
    // left to that.
    draft.text = clean(draft.text);
    const bool isEmpty = draft.text.isEmpty() && draft.imageUrl.isEmpty();
    // The marker is the command of clearForAll(), so nobody must send it by writing it.
    if (isEmpty || isClearAllMarker(draft.text) || !ensureConnected() || !ensureMaySend(draft))
        co_return false;

    // The row's id goes out with the message, so that later reactions and deletions name the same
    // message everywhere.
    ChatMessage row = newRow(draft.to, draft.toLabel);
    row.text = draft.text;
    row.imageUrl = draft.imageUrl;
    row.isSticker = draft.isSticker;
    // Only for the own row; chatMessageToJson() doesn't send the names.
    row.mentions = mentionedNames(draft.text, m_session.names().all());
    row.textColor = m_needs.settings.textColor();
    row.quotedMessage = draft.quotedMessage;
    // An empty list means everybody, so a private message must never go out without its receiver
    // here.
    const QStringList to = row.isPrivate ? QStringList(draft.to) : QStringList();
    const bool isSent = co_await publish(chatMessageToJson(row), to);
    if (!isSent) {
        m_needs.refuse("error.room_not_connected");
        co_return false;
    }
    append(row);
    co_return true;
}

bool OutgoingChat::ensureMaySendTo(const PrivateConversation &to) const
{
    const Input input = inputFor(to.peerIdentity);
    // The checks stop at the first refusal, so that the user is told one reason only.
    if (!ensureConnected())
        return false;
    if (input == Muted)
        m_needs.refuse("error.muted_chat");
    else if (input != Open)
        m_needs.refuse("chat.not_sent", {{"name", to.peerName}});
    return input == Open && (to.peerIdentity.isEmpty() || m_conversations.ensureMayWriteTo(to.peerIdentity));
}

Task<> OutgoingChat::waitForConnection(QString to) const
{
    const Clock::Duration end = m_needs.clock.elapsed() + patience;
    // Only an absence is waited for; a block or a mute ends the loop once the user is connected.
    // The end of the wait doesn't tell whether it succeeded, so the caller has to check again.
    while ((!m_session.connection().isConnected() || inputFor(to) == PeerOffline) && m_needs.clock.elapsed() < end)
        co_await m_needs.clock.sleep(500ms);
}

// Whether the other programs take another message by now; if so, it is counted. Older ones silently drop whatever comes
// faster.
bool OutgoingChat::takePace(const QString &text)
{
    // The same text once in 3 s, five texts in 5 s, and fifteen in 30 s. simplified() makes texts
    // that differ only in their spacing the same. All limits are checked before any is taken, so a
    // refused message isn't counted: "hi" repeated after 2 s is refused and uses up nothing.
    const std::pair<QString, Limit> limits[]{
        {"same " + text.simplified(), {1, 3s}}, {"few", {5, 5s}}, {"many", {15, 30s}}};
    if (!std::ranges::all_of(limits, [this](const auto &one) { return m_written.has(one.first, one.second); }))
        return false;
    for (const auto &[what, limit] : limits)
        m_written.take(what, limit);
    return true;
}

Task<> OutgoingChat::waitForPace(QString text)
{
    // When this ends, the message has been counted. Passing it through ensureMaySend() afterwards
    // would count it a second time.
    while (!takePace(text))
        co_await m_needs.clock.sleep(500ms);
}

ChatMessage OutgoingChat::newRow(const QString &to, const QString &toLabel) const
{
    const LocalUser &user = m_session.localUser();
    // The five minutes in canDelete() run from this timestamp, not from the end of the sending.
    return {.id = m_session.chatLog().newId(),
            .senderLabel = sanitizeSingleLine(user.displayName()),
            .timestampMs = m_needs.clock.msSinceEpoch(),
            .senderIdentity = user.localIdentity(),
            .senderRole = m_session.roles().participantRole(user.localIdentity()),
            .senderHearsNothing = m_session.connection().roomAudioOff(),
            .isLocal = true,
            .isPrivate = !to.isEmpty(),
            .recipientIdentity = to,
            .recipientLabel = sanitizeSingleLine(toLabel)};
}

void OutgoingChat::append(const ChatMessage &row)
{
    m_session.chatLog().append(row);
    if (row.isPrivate)
        m_conversations.upsertPrivateConversation(row.recipientIdentity, row.recipientLabel, row.text, false);
    // Both are empty for the public chat, so this covers it, too.
    if (row.recipientIdentity == m_conversations.openPeer())
        Q_EMIT sent();
}

Task<bool> OutgoingChat::publish(QJsonObject message, QStringList to)
{
    // Turns a failed sending into false, so that callers can tell the user in their own words. The
    // parameters are copies, as they have to last while the coroutine waits.
    try {
        co_await m_session.messages().send(message, to);
        co_return true;
    } catch (const FailureError &) {
        co_return false;
    }
}

void OutgoingChat::sendChatReaction(const ChatMessage &message, const QString &emoji)
{
    const QString &own = m_session.localUser().localIdentity();
    const QString cleaned = sanitizeShortName(emoji);
    const QStringList to = message.isPrivate ? QStringList(message.peer()) : QStringList();
    if (cleaned.isEmpty() || !ensureConnected())
        return;
    // Checked before the log is changed, so that a refused reaction doesn't show up in this
    // program alone.
    if (m_session.messages().isTooMuch("reaction", to)) {
        m_needs.refuse("warning.rate_limited");
        return;
    }
    m_session.chatLog().change(message.id, [&](ChatMessage &one) { applyMessageReaction(one, cleaned, own); });
    m_session.messages().send({{"type", "reaction"},
                               {"messageId", message.id},
                               {"emoji", cleaned},
                               {"senderIdentity", own},
                               {"ts", m_needs.clock.msSinceEpoch()}},
                              to);
}

bool OutgoingChat::mayClearChat() const
{
    return m_session.localUser().mayClearChat();
}

bool OutgoingChat::canDelete(const ChatMessage &message) const
{
    // An own message can go up to and including 300,000 ms after its timestamp. Who may clear the
    // chat can delete any message at any time.
    return mayClearChat() || (message.isLocal && m_needs.clock.msSinceEpoch() - message.timestampMs <= deletableForMs);
}

bool OutgoingChat::deleteChatMessage(const ChatMessage &message)
{
    if ((!message.isLocal && !mayClearChat()) || !ensureConnected())
        return false;
    ChatLog &log = m_session.chatLog();
    const LocalUser &user = m_session.localUser();
    log.remove(message.id);
    QJsonObject order{{"type", "delete_message"}, {"messageId", message.id}, {"from", user.localIdentity()}};
    // Names are sent only when somebody else's message is deleted. The line in the chat is left
    // out for a private message, which the others mustn't learn about.
    if (!message.isLocal) {
        order.insert("deleterName", user.displayName());
        order.insert("senderName", message.senderLabel);
        const QVariantMap values{{"deleter", user.displayName()}, {"sender", message.senderLabel}};
        if (!message.isPrivate)
            log.addSystemChatMessage(m_needs.text("error.message_deleted_by", values), "admin_alert");
    }
    m_session.messages().send(order, message.isPrivate ? QStringList(message.peer()) : QStringList());
    return true;
}

void OutgoingChat::clearAllChatMessages()
{
    if (mayClearChat())
        m_flows.run(clearForAll());
}

// Sends the command as a chat text, which older programs understand, too. This program also obeys the message
// "clear_all_messages", but never sends it.
Task<> OutgoingChat::clearForAll()
{
    // Made as a ChatMessage only to get the same JSON as a text. It goes past sendChatMessage(),
    // which refuses the marker, and is never added to the log.
    const ChatMessage order{.id = m_session.chatLog().newId(),
                            .senderLabel = sanitizeSingleLine(m_session.localUser().displayName()),
                            .text = clearAllMarker.toString(),
                            .timestampMs = m_needs.clock.msSinceEpoch(),
                            .senderRole = m_session.roles().participantRole(m_session.localUser().localIdentity())};
    QJsonObject message = chatMessageToJson(order);
    message.insert(clearsChat, true);
    const bool isSent = co_await publish(message, QStringList());
    // The own chat is cleared only after the command has gone out, so that after a failure the
    // user still sees what the others see.
    if (isSent)
        clearPublicChatMessages();
    m_needs.notices.showSnackBar(m_needs.text(isSent ? "room.clear_chat.success" : "room.clear_chat.failure"), {}, 2s);
}
