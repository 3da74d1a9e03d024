// What a person's row in the list tells of him.
#pragma once

#include "room/ParticipantView.h"

#include <QColor>

class ParticipantLook : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    enum MicSign { NoMic, MicInTransition, MicStuck, MicLive, MicOpen, MicPaused };
    Q_ENUM(MicSign)

    // Who alone is on the stage is highlighted while he can be heard at all, also between two sentences.
    Q_INVOKABLE static bool isHighlighted(const ParticipantView &participant, bool severalSpeakers);

    Q_INVOKABLE static MicSign micSign(const ParticipantView &participant);

    // Of staff only; for all others it is invalid, and their names are written like any text.
    Q_INVOKABLE static QColor nameColor(const ParticipantView &participant);
    Q_INVOKABLE static bool isNameBold(const ParticipantView &participant);

    // Behind the letter that stands in for a picture.
    Q_INVOKABLE static QColor avatarFill(const ParticipantView &participant);
};
