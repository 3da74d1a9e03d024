// All that is heard beside the room: short sounds and voice notes. The loudspeaker is open while there is something, and a
// moment longer.
#pragma once

#include "SoundDevice.h"

#include "base/Clock.h"

#include <atomic>
#include <vector>

class SoundMixer : public QObject
{
    Q_OBJECT

public:
    struct Sound {
        std::vector<qint16> samples;   // left and right in turn
        std::atomic<size_t> place = 0; // of the next one, which moves on while it is heard
    };

    explicit SoundMixer(Clock &clock);
    ~SoundMixer() override;

    void setLoudspeaker(const QString &name);

    // Whoever hears so many at once can't tell more of them apart.
    bool isFull() const;

    // From its place on. At its end it stays there.
    void add(const std::shared_ptr<Sound> &sound);
    void remove(const std::shared_ptr<Sound> &sound);

Q_SIGNALS:
    void failed(); // there is no loudspeaker

private:
    class Mix;

    void open();

    Clock &m_clock;
    const std::shared_ptr<Mix> m_mix;
    QString m_name;
    std::unique_ptr<SoundDevice> m_loudspeaker;
    Clock::Timer m_opening; // has a limit
    Clock::Timer m_closing;
};
