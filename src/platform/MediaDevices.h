// The microphones, loudspeakers and cameras of this computer, and which of them are used
// in a room.
//
//     devices.connectTo(room); // once: it follows the room from joining to leaving
//
// Devices come and go. The chosen one is used whenever it is there, else the system's own choice. A room works without
// any: its members can't be heard, and the user learns through microphoneFailed that he can't either. While the
// user's camera is on, it is never replaced by another one, which might show what he doesn't want to show.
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

// Finds a device that was chosen earlier. The system may have given it another id since then,
// so its label counts, too.
std::optional<MediaDevice> findByIdOrName(const QList<MediaDevice> &devices, const QString &id, const QString &label);

class MediaDevices : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    virtual QList<MediaDevice> list(MediaDevice::Kind kind) = 0;

    // Asks the system again for its microphones and loudspeakers: a sound server that was restarted doesn't report its
    // devices by itself. Ends when the lists are right, and never while the server hangs.
    virtual Task<> look() = 0;

    // Takes effect at once, also in a room. With an empty id the system chooses.
    virtual void selectInput(const QString &id) = 0;
    virtual void selectOutput(const QString &id) = 0;
    virtual void selectCamera(const QString &id) = 0; // an id from the list of cameras

    // Uses the devices for this room; null for none. Microphone and camera run only while they are published there.
    virtual void connectTo(MediaRoom *room) = 0;

Q_SIGNALS:
    void changed(); // one of the lists has changed
    void microphoneFailed(); // the user wants to speak, but there is no microphone, or it can't be opened
    // After that, a microphone gives sound: his own, which is back, or another one that the system has chosen.
    void microphoneHeard();
    void cameraFailed(); // the same for the camera, or it was pulled out
    void cameraPictured(const QVideoFrame &picture); // for the user's own view: the room has got this picture already
};
