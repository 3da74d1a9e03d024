// One microphone or loudspeaker, open as long as this object exists.
//
// Opening or closing a device can take long, or never end when the system is broken: a microphone that gives no sound
// can't be closed, for example. So each device does this on its own thread, and nobody waits for it.
#pragma once

#include "platform/MediaSound.h"

#include <QObject>
#include <QStringList>

#include <memory>

class SoundDevice : public QObject
{
    Q_OBJECT

public:
    enum Kind { Microphone, Loudspeaker };

    // With an empty name, or that of a missing device, the system chooses. `sound` may still be used for a moment after
    // this object was deleted.
    SoundDevice(Kind kind, const QString &name, std::shared_ptr<MediaSound> sound);
    ~SoundDevice() override;

    bool is(const QString &name, const std::shared_ptr<MediaSound> &sound) const;

Q_SIGNALS:
    void flowing(); // the first sound has arrived, which takes some microphones a second or two
    void ended(); // the device can't be opened, or was pulled out

private:
    struct Order; // what the thread has to open, and for whom
    static void run(const std::shared_ptr<Order> &order);

    const std::shared_ptr<Order> m_order; // shared with its thread
};

// The list of devices.
class SoundDevices : public QObject
{
    Q_OBJECT

public:
    struct Names {
        QStringList microphones, loudspeakers;
        bool operator==(const Names &) const = default;
    };

    static SoundDevices &ofTheSystem();

    // Can take long, or never return.
    Names look();

Q_SIGNALS:
    void changed(); // devices have come or gone
};
