// The sound of a media room, 10 ms at a time: 480 samples for each channel, at 48,000 a second.
//
// The devices call it on threads of their own. It may outlive the room; then it is silent.
#pragma once

#include <QtGlobal>

#include <array>

class MediaSound
{
public:
    static constexpr int sampleRate = 48'000;
    static constexpr int samples = sampleRate / 100;
    using Spoken = std::array<qint16, samples>;    // one channel
    using Heard = std::array<qint16, 2 * samples>; // two, left and right in turn

    virtual ~MediaSound() = default;

    // Takes what the microphone recorded. The echo of the loudspeaker is removed. Nothing is sent while the microphone
    // isn't published.
    virtual void speak(const Spoken &frame) = 0;

    // Gives what the loudspeaker is to play: all members mixed.
    virtual Heard hear() = 0;
};
