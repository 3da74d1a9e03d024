// One microphone or loudspeaker that runs, for as long as this lives.
//
// The system can take a while to open or close one, and for ever where it is broken: closing a microphone that gives
// nothing never ends. So each does that on a thread of its own, and nobody waits for it.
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

    // An empty name, or one that isn't there: the system's own choice. The sound may be asked a moment longer than this
    // lives.
    SoundDevice(Kind kind, const QString &name, std::shared_ptr<MediaSound> sound);
    ~SoundDevice() override;

    bool is(const QString &name, const std::shared_ptr<MediaSound> &sound) const;

Q_SIGNALS:
    void flowing(); // its first sound has come; some microphones take a second or two
    void ended();   // it can't be opened, or was pulled out

private:
    struct Order;
    static void run(const std::shared_ptr<Order> &order);

    const std::shared_ptr<Order> m_order; // shared with its thread
};

// Which there are.
class SoundDevices : public QObject
{
    Q_OBJECT

public:
    struct Names {
        QStringList microphones, loudspeakers;
        bool operator==(const Names &) const = default;
    };

    static SoundDevices &ofTheSystem();

    // Takes a while, or for ever.
    Names look();

Q_SIGNALS:
    void changed(); // some have come or gone
};
