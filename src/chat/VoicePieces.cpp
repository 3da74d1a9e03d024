/*
 * Gathers pieces by sender and note number until every place up to the total is filled, then joins
 * them and forgets the note. Notes that have waited too long are dropped before a piece is added,
 * and also by a timer.
 */
#include "VoicePieces.h"

QString voiceKey(const RoomMessage &message, const QString &name, const QString &longName)
{
    return message.content.has(name) ? name : longName;
}

std::optional<VoicePieces::Whole> VoicePieces::take(const RoomMessage &piece)
{
    const qint64 id = piece.content.integer(voiceKey(piece, "msgId", "messageId"), -1);
    const qint64 place = piece.content.integer(voiceKey(piece, "idx", "chunkIndex"), -1);
    const qint64 total = piece.content.integer(voiceKey(piece, "total", "totalChunks"));
    const QByteArray text = piece.content.text(voiceKey(piece, "data", "chunkData")).toLatin1();
    // As the place is at least 0 and below the total, the total is at least 1 here. Both are small
    // enough for the casts to int below.
    if (id < 0 || place < 0 || place >= total || total > mostPieces || text.isEmpty())
        return std::nullopt;

    forgetOld();
    const Key key(piece.sender, id);
    if (!m_notes.contains(key))
        makeRoom(piece.sender);
    Note &note = m_notes[key];
    // A total of 0 marks a note that was only just made by the line above.
    if (note.total != 0 && note.total != total)
        return std::nullopt;
    note.total = int(total);
    note.latest = m_clock.elapsed();
    // A piece that comes twice replaces itself and isn't counted again.
    note.texts[int(place)] = text;
    if (place == 0)
        note.first = piece;
    if (int(note.texts.size()) < note.total) {
        m_forgetting = m_clock.after(patience, [this] { forgetOld(); });
        return std::nullopt;
    }

    // With all places filled, place 0 is among them, so `first` is set. The map joins the texts in
    // their order, however they arrived.
    Whole whole{*note.first, {}};
    for (const auto &[_, part] : note.texts)
        whole.text += part;
    m_notes.erase(key);
    return whole;
}

// Drops the sender's oldest unfinished note when he has too many of them.
void VoicePieces::makeRoom(const QString &sender)
{
    QList<Key> own;
    for (const auto &[key, _] : m_notes) {
        if (key.first == sender)
            own << key;
    }
    // Runs before the new note is added, so the sender never has more than two.
    if (own.size() >= mostUnfinished)
        m_notes.erase(*std::ranges::min_element(own, {}, [this](const Key &key) { return m_notes[key].latest; }));
}

void VoicePieces::forgetOld()
{
    std::erase_if(m_notes,
                  [now = m_clock.elapsed()](const auto &note) { return now - note.second.latest >= patience; });
}
