// Decides what a person's row in the list shows.
#pragma once

#include "room/ParticipantView.h"

#include <QColor>

class ParticipantLook : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    enum MicSign {
        NoMic,
        MicInTransition, // his program is restarting to change its handling of sound
        MicStuck, // he is on the stage, but his sound doesn't get through; only the user himself is shown so
        MicLive, // he is on the stage with an open microphone
        MicOpen, // his microphone is open, but he isn't on the stage
        MicPaused, // by himself
    };
    Q_ENUM(MicSign)

    // A person who speaks alone stays highlighted during short silences. Among several speakers only those who can be
    // heard are. Whoever has paused his microphone is highlighted, too, in another colour.
    Q_INVOKABLE static bool isHighlighted(const ParticipantView &participant, bool severalSpeakers);

    Q_INVOKABLE static MicSign micSign(const ParticipantView &participant);

    // A colour for staff. It is invalid for all others, whose names have the usual colour of texts.
    Q_INVOKABLE static QColor nameColor(const ParticipantView &participant);
    Q_INVOKABLE static bool isNameBold(const ParticipantView &participant);

    // The colour behind the letter that is shown when somebody has no picture.
    Q_INVOKABLE static QColor avatarFill(const ParticipantView &participant);
};
