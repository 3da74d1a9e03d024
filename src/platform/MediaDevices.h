// The microphones, loudspeakers and cameras of this machine, and which of them a room is heard and spoken
// with.
//
//     devices.connectTo(room); // once: it follows the room from joining to leaving
//
// Devices come and go. The chosen one is used whenever it is there, else the system's own choice. Without any
// the room still works: its members are not heard, and the user is told through microphoneFailed when he
// speaks.
#pragma once

#include <QList>
#include <QObject>

#include <optional>

class MediaRoom;

struct MediaDevice {
    enum Kind { AudioInput, AudioOutput, VideoInput };

    QString id = {};
    QString label = {};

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

    // At once, also in a room. An empty id leaves it to the system.
    virtual void selectInput(const QString &id) = 0;
    virtual void selectOutput(const QString &id) = 0;

    // The microphone runs only while the user has one published. Null: with none.
    virtual void connectTo(MediaRoom *room) = 0;

Q_SIGNALS:
    void changed();          // a list
    void microphoneFailed(); // it is published, but there is none, or it can't be opened
};
