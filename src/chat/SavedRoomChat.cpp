/*
 * Takes a stored chat out of the preferences once, during construction, and puts it back when the
 * user has returned to the same room. The read functions turn the JSON record into a
 * SavedRoomChatState, which is kept in m_state if it is recent enough. Only then is the chat's
 * roomChanged signal connected. Each signal runs restore(), which drops the state, waits for
 * another signal, or hands the messages to the chat log and the conversations to the chat.
 */
#include "SavedRoomChat.h"

#include "base/Json.h"
#include "base/JsonRecord.h"
#include "chat/Chat.h"

static const QString key = QStringLiteral("audio_transition_chat_cache_v1");

namespace {

// Only the number of reactions was stored, not who gave them.
QList<MessageReaction> readReactions(const QJsonObject &counts)
{
    QList<MessageReaction> reactions;
    // The length of the list stands for the count: a stored 3 gives three empty names. The limits
    // turn 0 into 1 and 9000 into 500, so a damaged number can't create a huge list.
    for (auto count = counts.begin(); count != counts.end(); ++count)
        reactions << MessageReaction{count.key(), QStringList(std::clamp(count->toInt(), 1, 500), QString())};
    return reactions;
}

QVariant readData(const JsonRecord &record)
{
    // The voice flag is looked at first, so it wins if a record has both kinds of fields. An
    // ordinary message gets an invalid QVariant.
    if (record.truth("isVoiceMessage"))
        return QVariant::fromValue(VoiceNote{QByteArray::fromBase64(record.text("voiceDataBase64").toLatin1()),
                                             int(record.integer("voiceDurationMs"))});
    if (record.has("supporterPresenceTier"))
        return QVariant::fromValue(
            SupporterPresence{record.text("supporterPresenceName"), int(record.integer("supporterPresenceTier")),
                              int(record.integer("supporterPresenceRank")), record.text("supporterPresencePeriod")});
    return {};
}

ChatMessage readMessage(const QJsonObject &json, qint64 now)
{
    const JsonRecord record(json);
    const JsonRecord quote(record.value("quotedMessage").toObject());
    // An absent colour must stay an invalid QColor, as the number 0 would give a transparent
    // black. An absent quote has been read as an empty object. Any read status above 0 counts as
    // read.
    return {.id = record.integer("id", now * 1000),
            .senderLabel = record.text("senderLabel"),
            .text = record.text("text"),
            .timestampMs = record.integer("timestampMs", now),
            .systemMessageType = record.text("systemMessageType"),
            .imageUrl = record.text("imageUrl"),
            .senderIdentity = record.text("senderIdentity"),
            .senderRole = int(record.integer("senderTp")),
            .senderHearsNothing = record.truth("senderMuted"),
            .isLocal = record.truth("isLocal"),
            .isSticker = record.truth("isSticker"),
            .textColor = record.has("textColor") ? QColor::fromRgba(QRgb(record.integer("textColor"))) : QColor(),
            .quotedMessage = {quote.integer("messageId"), quote.text("senderLabel"), quote.text("text")},
            .reactions = readReactions(record.value("reactions").toObject()),
            .isPrivate = record.truth("isPrivate"),
            .recipientIdentity = record.text("recipientIdentity"),
            .recipientLabel = record.text("recipientLabel"),
            .hasArrived = true, // whether it has arrived can't be found out any more
            .isRead = record.integer("readStatus") > 0,
            .data = readData(record)};
}

PrivateConversation readConversation(const QJsonObject &json)
{
    const JsonRecord record(json);
    // The picture's address and the blocking aren't set here, so they keep their defaults, empty
    // and false.
    return {.peerIdentity = record.text("participantIdentity"),
            .peerName = record.text("participantName"),
            .lastText = record.text("lastMessage"),
            .unreadCount = int(record.integer("unreadCount")),
            .isOnline = record.truth("isOnline")};
}

// A message without a time gets the present one.
SavedRoomChatState readSavedChatState(const QJsonObject &json, qint64 now)
{
    const JsonRecord record(json);
    SavedRoomChatState state{.roomNumber = record.integer("roomNumber"),
                             .savedAtMs = record.integer("savedAtMs"),
                             .currentPrivateChatIdentity = record.text("currentPrivateChatIdentity")};
    state.messages =
        jsonList(record.value("messages"), [now](const QJsonObject &message) { return readMessage(message, now); });
    state.conversations = jsonList(record.value("conversations"), readConversation);
    return state;
}

} // namespace

SavedRoomChat::SavedRoomChat(const Clock &clock, Preferences &preferences, RoomController &room, Chat &chat)
    : m_room(room), m_chat(chat)
{
    // Must come before the check of m_state, which it fills. This class is no QObject, so
    // m_context stands in as the receiver: when it is destroyed along with this object, the
    // connection ends and the lambda can't reach a dead `this`.
    takeRecord(preferences, clock.msSinceEpoch());
    if (m_state)
        QObject::connect(&chat, &Chat::roomChanged, &m_context, [this] { restore(); });
}

void SavedRoomChat::takeRecord(Preferences &preferences, qint64 now)
{
    const auto stored = preferences.text(key);
    if (!stored)
        return;
    // Removed before it is decoded, so that a record on which the decoding throws doesn't turn up
    // again at the next start.
    preferences.remove(key);
    try {
        const SavedRoomChatState state = readSavedChatState(decodeJson(stored->toUtf8()).toObject(), now);
        // The difference counts in both directions, as the computer's clock may have been set back
        // meanwhile: a record from 20 seconds ahead is taken, one that is 30 seconds off either
        // way is not.
        if (std::abs(now - state.savedAtMs) <= 25'000) // a restart doesn't take longer
            m_state = state;
    } catch (const FailureError &) {
        // The user begins with an empty chat.
    }
}

// Runs after each attempt to return to the room. Once the user enters a room himself, the saved chat is dropped.
void SavedRoomChat::restore()
{
    const RoomJoin &join = m_room.localUser()->join();
    // This comes before the comparison of the rooms, so entering even the saved room drops the
    // chat if the join isn't silent. After a silent join to another room, or with no room, the
    // state is kept for the next signal.
    if (join.roomNumber > 0 && !join.isSilent)
        m_state.reset();
    if (!m_state || m_state->roomNumber != join.roomNumber)
        return;
    for (const ChatMessage &message : std::as_const(m_state->messages))
        m_room.chatLog()->append(message);
    m_chat.conversations()->restore(m_state->conversations, m_state->currentPrivateChatIdentity);
}
