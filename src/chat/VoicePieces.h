// Puts together the voice notes that come in pieces, of all members at once. What never gets whole is forgotten soon, and
// nobody can fill the memory with it.
#pragma once

#include "base/Clock.h"
#include "room/RoomMessages.h"

#include <map>

class VoicePieces
{
public:
    static constexpr int mostPieces = 16;             // of a note; ten seconds are nine
    static constexpr int mostUnfinished = 2;          // of a member
    static constexpr Clock::Duration patience = std::chrono::seconds(10); // after the latest piece

    struct Whole {
        RoomMessage first; // its first piece says who may hear it, how long it is, and when it was said
        QByteArray text;   // the sound in Base64
    };

    explicit VoicePieces(Clock &clock) : m_clock(clock) {}

    // The note, with its last piece. They come in any order.
    std::optional<Whole> take(const RoomMessage &piece);

    int unfinished() const { return int(m_notes.size()); }

private:
    struct Note {
        std::map<int, QByteArray> texts; // by their place
        std::optional<RoomMessage> first;
        int total = 0;
        Clock::Duration latest = {};
    };
    using Key = std::pair<QString, qint64>; // its sender, and his number for it

    void makeRoom(const QString &sender);
    void forgetOld();

    Clock &m_clock;
    std::map<Key, Note> m_notes;
    Clock::Timer m_forgetting;
};

// Older programs write the long names.
QString voiceKey(const RoomMessage &message, const QString &name, const QString &longName);
