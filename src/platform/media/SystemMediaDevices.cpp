#include "SystemMediaDevices.h"

#include "SystemAudioPlayer.h"
#include "platform/MediaRoom.h"

using namespace std::chrono_literals;

SystemMediaDevices::SystemMediaDevices(Clock &clock, QObject *parent) : MediaDevices(parent), m_clock(clock)
{
}

SoundDevices &SystemMediaDevices::soundDevices()
{
    if (m_sound)
        return *m_sound;
    m_sound = std::make_unique<SoundDevices>();
    connect(m_sound.get(), &SoundDevices::changed, this, [this] {
        update();
        Q_EMIT changed();
    });
    // Maybe another program has it.
    connect(m_sound.get(), &SoundDevices::loudspeakerFailed, this, &SystemMediaDevices::retry);
    connect(m_sound.get(), &SoundDevices::microphoneFailed, this, [this] {
        retry();
        missMicrophone();
    });
    return *m_sound;
}

CameraDevices &SystemMediaDevices::cameras()
{
    if (m_cameras)
        return *m_cameras;
    m_cameras = std::make_unique<CameraDevices>();
    connect(m_cameras.get(), &CameraDevices::changed, this, &MediaDevices::changed);
    connect(m_cameras.get(), &CameraDevices::failed, this, &MediaDevices::cameraFailed);
    connect(m_cameras.get(), &CameraDevices::pictured, this, [this](const QVideoFrame &picture) {
        if (m_room)
            m_room->sendPicture(picture);
        Q_EMIT cameraPictured(picture);
    });
    return *m_cameras;
}

QList<MediaDevice> SystemMediaDevices::list(MediaDevice::Kind kind)
{
    if (kind == MediaDevice::VideoInput)
        return cameras().list();
    QList<MediaDevice> devices;
    for (const QString &name :
         kind == MediaDevice::AudioInput ? soundDevices().microphones() : soundDevices().loudspeakers())
        devices.append({name, name});
    return devices;
}

void SystemMediaDevices::selectInput(const QString &id)
{
    m_input = id;
    update();
}

void SystemMediaDevices::selectOutput(const QString &id)
{
    m_output = id;
    update();
}

void SystemMediaDevices::selectCamera(const QString &id)
{
    m_camera = id;
    updateCamera();
}

void SystemMediaDevices::connectTo(MediaRoom *room)
{
    if (m_room)
        m_room->disconnect(this);
    m_room = room;
    if (room) {
        connect(room, &MediaRoom::stateChanged, this, &SystemMediaDevices::update);
        connect(room, &QObject::destroyed, this, &SystemMediaDevices::update);
        connect(room, &MediaRoom::tracksChanged, this, [this](const MediaParticipant &participant) {
            if (&participant == &m_room->self())
                update();
        });
    }
    update();
}

AudioPlayers SystemMediaDevices::audioPlayers()
{
    return [this](const QString &file) { return std::make_unique<SystemAudioPlayer>(file, loudspeaker().value_or(QString())); };
}

// Gives the room the devices that it ought to have now.
void SystemMediaDevices::update()
{
    const bool isIn =
        m_room && (m_room->state() == MediaRoom::Connected || m_room->state() == MediaRoom::Reconnecting);
    const auto sound = isIn ? m_room->sound() : nullptr;
    m_isSpeaking = sound && m_room->self().track(MediaTrack::Microphone);
    m_isMissed = m_isMissed && m_isSpeaking;
    m_retry.reset();

    const std::optional<QString> hears = loudspeaker();
    const std::optional<QString> speaks = microphone();
    soundDevices().listenWith(hears.value_or(QString()), hears ? sound : nullptr);
    soundDevices().speakWith(speaks.value_or(QString()), m_isSpeaking && speaks ? sound : nullptr);
    if (!speaks)
        missMicrophone();
    updateCamera();
}

void SystemMediaDevices::updateCamera()
{
    if (m_room && m_room->state() != MediaRoom::Disconnected && m_room->self().hasOpen(MediaTrack::Camera))
        cameras().run(m_camera);
    else if (m_cameras)
        m_cameras->stop();
}

// Where there is no microphone, the system offers what the loudspeaker plays as one.
std::optional<QString> SystemMediaDevices::presentOrAny(const QStringList &present, const QString &chosen)
{
    if (present.isEmpty())
        return std::nullopt;
    return present.contains(chosen) ? chosen : QString();
}

void SystemMediaDevices::missMicrophone()
{
    if (m_isSpeaking && !std::exchange(m_isMissed, true))
        Q_EMIT microphoneFailed();
}

void SystemMediaDevices::retry()
{
    m_retry = m_clock.after(2s, [this] { update(); });
}
