// Mixes everything that is heard beside the room: short sounds and voice notes. The loudspeaker is open only while
// something plays, and a moment longer.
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
        std::atomic<size_t> place = 0; // of the next sample; another thread moves it on while the sound plays
    };

    explicit SoundMixer(Clock &clock);
    ~SoundMixer() override;

    void setLoudspeaker(const QString &name);

    // So many sounds play already that nobody could tell another one apart.
    bool isFull() const;

    // Plays the sound from its present place. A sound that has ended stays until it is removed, as the user may move it
    // back.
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
    Clock::Timer m_opening; // ends the wait for a loudspeaker that doesn't open
    Clock::Timer m_closing;
};
