// What somebody has said into the chat: the data of its row.
#pragma once

#include <QByteArray>
#include <QQmlEngine>

class VoiceNote
{
    Q_GADGET
    QML_VALUE_TYPE(voiceNote)
    Q_PROPERTY(int durationMs MEMBER durationMs)
    Q_PROPERTY(bool isSound READ isSound)

public:
    QByteArray sound = {}; // an MPEG-4 file
    int durationMs = 0;

    // Somebody's program may send anything: in other kinds of files a player would find addresses to fetch.
    bool isSound() const { return sound.mid(4, 4) == "ftyp"; }

    bool operator==(const VoiceNote &) const = default;
};
