// The sound of one room: mixes what arrives, and sends what is spoken without the echo of it.
#pragma once

#include "MediaEngine.h"
#include "VoiceMeter.h"

#include "platform/MediaSound.h"

#include <atomic>
#include <deque>

class EngineSound : public MediaSound
{
public:
    // Called again and again while somebody speaks, on any thread. The identity is empty for the user himself.
    using Spoke = std::function<void(const QString &identity)>;

    EngineSound(MediaEngine &engine, Spoke spoke);
    ~EngineSound() override;

    void speak(const Spoken &frame) override;
    Heard hear() override;

    // For the room
    void sendTo(quint64 source, bool muted);
    void stopSending() { sendTo(0, true); }
    void setOn(bool on) { m_isOn = on; }
    void add(const QString &sid, const QString &identity, quint64 track);
    void remove(const QString &sid);
    void close();

private:
    class Inlet; // the sound that arrives from one member

    void process(const engine::Call &call, qint16 *samples, int channels);
    void learn(Heard heard);

    std::mutex m_lock; // the room may be closed while the devices run
    MediaEngine *m_engine;
    const Spoke m_spoke;
    VoiceMeter m_own;
    EngineHandle m_processing;
    quint64 m_source = 0;
    bool m_isMuted = true;
    int m_gap = 0; // frames played since the microphone last gave one
    std::deque<Heard> m_before; // the latest that was played while there was no microphone
    std::atomic<bool> m_isOn = true;
    std::unordered_map<QString, std::pair<EngineHandle, std::shared_ptr<Inlet>>> m_inlets; // by sid
};
