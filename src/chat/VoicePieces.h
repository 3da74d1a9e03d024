// Puts together the pieces of voice notes, for all senders at once. Unfinished notes are dropped after a short time,
// and each sender can have only a few, so that nobody can fill the memory with them.
#pragma once

#include "base/Clock.h"
#include "room/RoomMessages.h"

#include <map>

class VoicePieces
{
public:
    static constexpr int mostPieces = 16;             // in one note; ten seconds need nine
    static constexpr int mostUnfinished = 2;          // notes of one sender
    static constexpr Clock::Duration patience = std::chrono::seconds(10); // how long to wait for the next piece

    struct Whole {
        RoomMessage first; // tells the receiver, the length and the time of the whole note
        QByteArray text;   // the sound in Base64
    };

    explicit VoicePieces(Clock &clock) : m_clock(clock) {}

    // Returns the whole note when its last piece has arrived. The pieces can arrive in any order.
    std::optional<Whole> take(const RoomMessage &piece);

    int unfinished() const { return int(m_notes.size()); }

private:
    struct Note {
        std::map<int, QByteArray> texts; // by their number within the note
        std::optional<RoomMessage> first;
        int total = 0;
        Clock::Duration latest = {};
    };
    using Key = std::pair<QString, qint64>; // the sender, and his number for the note

    void makeRoom(const QString &sender);
    void forgetOld();

    Clock &m_clock;
    std::map<Key, Note> m_notes;
    Clock::Timer m_forgetting;
};

// Older programs use the long names.
QString voiceKey(const RoomMessage &message, const QString &name, const QString &longName);
