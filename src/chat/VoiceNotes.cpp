/*
 * Sends voice notes as pieces of Base64 and turns those of others into rows of the chat. On the
 * way out, sendVoiceMessage() waits for the connection, makes the row once and lets publish() send
 * the pieces, again if need be; the row is appended only when all of them have gone. On the way
 * in, m_pieces gathers the pieces until a note is whole, which then takes the same path as a note
 * that came in one message.
 */
#include "VoiceNotes.h"

using namespace std::chrono_literals;

static constexpr qsizetype pieceLength = 8192; // characters of Base64
static constexpr qint64 longestMs = 3'600'000; // others may claim any length

VoiceNotes::VoiceNotes(const ChatNeeds &needs, RoomSession &session, IncomingChat &incoming, OutgoingChat &outgoing)
    : m_needs(needs), m_session(session), m_incoming(incoming), m_outgoing(outgoing), m_pieces(needs.clock)
{
    session.messages().on("voice_chunk", [this](const RoomMessage &piece) { receiveVoiceMessageChunk(piece); });
    // A whole note in one message. This program never sends one, but others may.
    session.messages().on("voice", [this](const RoomMessage &message) {
        receiveVoiceMessage(message, message.content.text("audioData").toLatin1());
    });
}

bool VoiceNotes::ensureMaySendTo(const PrivateConversation &to) const
{
    if (!m_session.localUser().hasRegisteredName()) {
        m_needs.refuse("error.voice_registered_only");
        return false;
    }
    return m_outgoing.ensureMaySendTo(to);
}

Task<bool> VoiceNotes::sendVoiceMessage(VoiceNote note, PrivateConversation to)
{
    // Set once before the first wait, so that all attempts share one time limit. It is only looked
    // at after an attempt has failed.
    const Clock::Duration end = m_needs.clock.elapsed() + OutgoingChat::patience;
    std::optional<ChatMessage> row;
    while (true) {
        co_await m_outgoing.waitForConnection(to.peerIdentity);
        // Checked in each round, since the answer may have changed during the waits.
        if (!ensureMaySendTo(to))
            co_return false;
        // A retry keeps the row and so its id, under which the receiver may already hold some
        // pieces; the same pieces then replace them instead of starting another note. The wait for
        // the pace is also done only once.
        if (!row) {
            row = m_outgoing.newRow(to.peerIdentity, to.peerName);
            row->text = m_needs.text("error.voice_message_label");
            row->data = QVariant::fromValue(note);
            row->dataBytes = note.sound.size();
            co_await m_outgoing.waitForPace("voice:" + QString::number(row->id));
        }
        const bool isOut = co_await publish(note, *row);
        if (isOut)
            break;
        if (m_needs.clock.elapsed() >= end) {
            m_needs.refuse("error.room_not_connected");
            co_return false;
        }
        co_await m_needs.clock.sleep(500ms); // the connection has just broken
    }
    m_outgoing.append(*row);
    co_return true;
}

Task<bool> VoiceNotes::publish(VoiceNote note, ChatMessage row)
{
    const QString text = note.sound.toBase64();
    const QStringList to = row.isPrivate ? QStringList(row.recipientIdentity) : QStringList();
    // Rounds up, so 8192 characters make one piece and 8193 make two. A sound of 51200 bytes has
    // 68268 characters, which make 9 pieces, within the 16 that VoicePieces accepts.
    const qsizetype total = (text.size() + pieceLength - 1) / pieceLength;
    QJsonObject piece{{"type", "voice_chunk"}, {"msgId", row.id},        {"total", total},
                      {"priv", row.isPrivate}, {"dur", note.durationMs}, {"sender", row.senderLabel},
                      {"ts", row.timestampMs}};
    if (row.isPrivate) {
        piece.insert("to", row.recipientIdentity);
        piece.insert("toLbl", row.recipientLabel);
    }
    try {
        for (qsizetype place = 0; place < total; ++place) {
            if (place == 1) { // only the first piece describes the note
                // The same object is used for each piece, so these keys must be taken out. "msgId"
                // and "total" stay, because the receiver needs them in every piece.
                for (const char *key : {"priv", "dur", "sender", "ts", "to", "toLbl"})
                    piece.remove(QLatin1String(key));
            }
            if (place > 0)
                co_await m_needs.clock.sleep(50ms); // lets other messages go between the pieces
            piece.insert("idx", place);
            piece.insert("data", text.mid(place * pieceLength, pieceLength));
            co_await m_session.messages().send(piece, to);
        }
        // Only for older programs; this one counts the pieces.
        const QJsonObject end{{"type", "voice_complete"}, {"msgId", row.id}, {"ts", m_needs.clock.msSinceEpoch()}};
        co_await m_session.messages().send(end, to);
        co_return true;
    } catch (const FailureError &) {
        // One failed message ends the attempt, and the next one begins again with the first piece.
        co_return false;
    }
}

void VoiceNotes::receiveVoiceMessageChunk(const RoomMessage &piece)
{
    constexpr bool isPrivate = false; // only the first piece tells it, so the whole note is checked again
    // Asked before the piece is stored, so that refused senders take no memory.
    if (m_incoming.isUnwanted(piece.sender, isPrivate))
        return;
    if (const auto whole = m_pieces.take(piece))
        receiveVoiceMessage(whole->first, whole->text);
}

// For a note in pieces, `message` is its first piece and `text` all of them joined. Without a
// comma lastIndexOf() gives -1, so the text is decoded from its start;
// "data:audio/mp4;base64,AAAA" leaves "AAAA".
void VoiceNotes::receiveVoiceMessage(const RoomMessage &message, const QByteArray &text)
{
    const bool isPrivate = message.content.truth(voiceKey(message, "priv", "private"));
    const qint64 id = message.content.integer(voiceKey(message, "msgId", "messageId"));
    if (text.isEmpty() || !m_incoming.takes(message.sender, id, isPrivate))
        return;
    // Some programs write the sound as a data address.
    VoiceNote note{.sound = QByteArray::fromBase64(text.mid(text.lastIndexOf(',') + 1)),
                   .durationMs = int(std::clamp<qint64>(message.content.integer(voiceKey(message, "dur", "durationMs")),
                                                        0, longestMs))};
    // The row is still added, but without bytes, so that no other kind of file reaches the player.
    if (!note.isSound())
        note.sound.clear();
    ChatMessage row = m_incoming.newRow(message, id, isPrivate);
    row.text = m_needs.text("error.voice_message_label");
    row.data = QVariant::fromValue(note);
    row.dataBytes = note.sound.size();
    m_incoming.append(row, "voice:" + QString::number(row.id));
}
