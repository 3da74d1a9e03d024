// The microphones, loudspeakers and cameras of this machine, and which of them a room is heard and spoken
// with.
//
//     devices.connectTo(room); // once: it follows the room from joining to leaving
//
// Devices come and go. The chosen one is used whenever it is there, else the system's own choice. Without any
// the room still works: its members are not heard, and the user is told through microphoneFailed when he
// speaks. Only a camera takes nobody's place: when it goes, another one might show what the user doesn't want to show.
#pragma once

#include "base/Task.h"

#include <QList>
#include <QObject>

#include <optional>

class MediaRoom;
class QVideoFrame;

struct MediaDevice {
    enum Kind { AudioInput, AudioOutput, VideoInput };
    enum Facing { Unknown, Front, Back }; // what a camera says of itself

    QString id = {};
    QString label = {};
    Facing facing = Unknown;

    bool operator==(const MediaDevice &) const = default;
};

// A device that was chosen earlier. The system may have given it another id meanwhile, so its label counts
// too.
std::optional<MediaDevice> findByIdOrName(const QList<MediaDevice> &devices, const QString &id,
                                          const QString &label);

class MediaDevices : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    virtual QList<MediaDevice> list(MediaDevice::Kind kind) = 0;

    // Asks the system for its microphones and loudspeakers anew, as nobody hears of a sound server that was restarted.
    // Done when the lists hold; where that server hangs, never.
    virtual Task<> look() = 0;

    // At once, also in a room. An empty id leaves it to the system.
    virtual void selectInput(const QString &id) = 0;
    virtual void selectOutput(const QString &id) = 0;
    virtual void selectCamera(const QString &id) = 0; // one of the list

    // Microphone and camera run only while the user has them published. Null: with none.
    virtual void connectTo(MediaRoom *room) = 0;

Q_SIGNALS:
    void changed();          // a list
    void microphoneFailed(); // it is published, but there is none, or it can't be opened
    void cameraFailed();     // the same, or it was pulled out
    void cameraPictured(const QVideoFrame &picture); // the room has it already; this is for the user's own view
};
