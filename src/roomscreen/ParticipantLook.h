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

    // Who is alone on the stage stays highlighted between two sentences, as long as he can be heard.
    Q_INVOKABLE static bool isHighlighted(const ParticipantView &participant, bool severalSpeakers);

    Q_INVOKABLE static MicSign micSign(const ParticipantView &participant);

    // Only for staff. For all others it is invalid, and their names have the colour of any text.
    Q_INVOKABLE static QColor nameColor(const ParticipantView &participant);
    Q_INVOKABLE static bool isNameBold(const ParticipantView &participant);

    // The ground of the letter that is shown when somebody has no picture.
    Q_INVOKABLE static QColor avatarFill(const ParticipantView &participant);
};
