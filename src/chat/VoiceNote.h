// A voice note, which is the data of its row in the chat.
#pragma once

#include <QByteArray>
#include <QQmlEngine>

class VoiceNote
{
    Q_GADGET
    QML_VALUE_TYPE(voiceNote)
    Q_PROPERTY(bool isSound READ isSound)

public:
    QByteArray sound = {}; // the bytes of an MPEG-4 file
    int durationMs = 0;

    // Whether the bytes are an MPEG-4 file. Anybody can send any bytes, and files of other kinds could make the player
    // open addresses that they contain.
    bool isSound() const { return sound.mid(4, 4) == "ftyp"; }

    bool operator==(const VoiceNote &) const = default;
};
