#include "Microphone.h"

#include "room/SoundEffectsPlayer.h"

using namespace std::chrono_literals;

// How long to wait before each attempt to open the microphone.
static constexpr std::array pauses{0ms, 30ms, 60ms, 100ms, 150ms, 220ms, 320ms, 450ms, 650ms, 900ms, 1200ms, 1600ms};

Microphone::Microphone(RoomNeeds &needs, RoomConnection &connection)
    : m_needs(needs), m_connection(connection), m_openTime(needs.clock)
{
    connect(&connection, &RoomConnection::stateChanged, this, [this] {
        if (!m_connection.isConnected())
            m_openTime.stop();
        else if (isPublished())
            m_openTime.start();
    });
    connect(&connection, &RoomConnection::reconnected, this, [this](bool isNewRoom) {
        if (!isNewRoom)
            return;
        m_opening.end();
        m_isHeld = false;
    });
    connect(&needs.devices, &MediaDevices::microphoneFailed, this, [this] { tell("voice.microphone_silent"); });
    // Whoever has read that would go on believing that nobody hears him.
    connect(&needs.devices, &MediaDevices::microphoneHeard, this, [this] {
        if (isOpen())
            tell("voice.microphone_heard", Notices::Plain);
    });
}

bool Microphone::isPublished() const
{
    return m_connection.media() && m_connection.media()->self().track(MediaTrack::Microphone);
}

bool Microphone::isOpen() const
{
    return m_connection.media() && m_connection.media()->self().hasOpen(MediaTrack::Microphone);
}

void Microphone::setMuted(bool muted)
{
    if (isPublished())
        m_connection.media()->setMuted(MediaTrack::Microphone, muted);
}

void Microphone::hold()
{
    if (!isOpen())
        return;
    m_isHeld = true;
    setMuted(true);
}

void Microphone::letGo()
{
    if (std::exchange(m_isHeld, false))
        setMuted(false);
}

void Microphone::close()
{
    const bool wasPublished = isPublished();
    m_isHeld = false;
    m_opening.end();
    m_openTime.stop();
    if (MediaRoom *media = m_connection.media())
        media->unpublish(MediaTrack::Microphone);
    if (wasPublished)
        m_needs.sounds.playSoundEffect("leave-mic.mp3", SoundEffectsPlayer::OwnMicrophone);
}

void Microphone::open()
{
    if (!isPublished() && !isOpening())
        m_opening.run(openPatiently());
}

Task<> Microphone::openPatiently()
{
    if (m_needs.devices.list(MediaDevice::AudioInput).isEmpty())
        co_await within(m_needs.clock, 2s, m_needs.devices.look());
    if (m_needs.devices.list(MediaDevice::AudioInput).isEmpty()) {
        m_needs.refuse("error.no_microphone");
        Q_EMIT missing();
        co_return;
    }
    co_await within(m_needs.clock, 10s, tryToPublish());
    if (!m_connection.isConnected())
        co_return; // the Floor opens it when the connection is back
    if (isPublished()) {
        m_hasFailed = false;
        m_openTime.start();
        m_needs.sounds.playSoundEffect("talk.mp3", SoundEffectsPlayer::OwnMicrophone);
    } else {
        m_connection.media()->unpublish(MediaTrack::Microphone);
        if (!std::exchange(m_hasFailed, true))
            m_needs.refuse("error.mic_enable_failed");
    }
    Q_EMIT changed();
}

// The media server may learn later than this program that the user is on the stage. Until then it refuses his
// microphone or doesn't answer at all. An attempt without an answer stays without one, so it is given up and made anew.
Task<> Microphone::tryToPublish()
{
    for (int tries = 0; tries < 8 && !m_connection.media()->self().mayPublish; ++tries)
        co_await m_needs.clock.sleep(100ms);
    for (const auto pause : pauses) {
        if (pause > 0ms)
            co_await m_needs.clock.sleep(pause);
        try {
            const bool isPublished = co_await within(m_needs.clock, 3s, publish());
            if (isPublished)
                co_return;
            m_connection.media()->unpublish(MediaTrack::Microphone);
        } catch (const FailureError &) {
            if (!m_connection.isConnected())
                co_return;
        }
    }
}

Task<> Microphone::publish()
{
    co_await m_connection.media()->publish(MediaTrack::Microphone);
}

void Microphone::tell(const QString &key, Notices::Kind kind)
{
    m_needs.notices.showSnackBar(m_needs.text(key), kind);
}
