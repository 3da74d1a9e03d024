/*
 * Keeps the open devices in line with the room, the user's choices and the devices present.
 * Changes to any of these lead to update(), which works out what is needed and lets run() open,
 * keep or close each sound device. The lists are read by a flow of their own, one reading at a
 * time. Sounds outside the room go through the mixer or a microphone that the caller owns.
 */
#include "SystemMediaDevices.h"

#include "SoundFiles.h"
#include "SystemAudioPlayer.h"
#include "base/Background.h"
#include "platform/MediaRoom.h"

using namespace std::chrono_literals;

SystemMediaDevices::SystemMediaDevices(Clock &clock, QObject *parent)
    : MediaDevices(parent), m_clock(clock), m_mixer(clock)
{
    connect(&SoundDevices::ofTheSystem(), &SoundDevices::changed, this, &SystemMediaDevices::readListsAgain);
}

// Waits for a reading that began after this call: one already under way is repeated first, as the
// flag is set again.
Task<> SystemMediaDevices::look()
{
    readListsAgain();
    co_await m_areListsRead;
}

void SystemMediaDevices::readListsAgain()
{
    // Set even while a reading runs; its loop sees the flag and goes round once more.
    m_isOutdated = true;
    if (!m_reading.isRunning())
        m_reading.run(readLists());
}

Task<> SystemMediaDevices::readLists()
{
    while (std::exchange(m_isOutdated, false)) {
        // On a thread of its own, as look() may never return. The flow then stays here, and later
        // requests only set the flag.
        const auto ask = [] { return SoundDevices::ofTheSystem().look(); };
        const SoundDevices::Names present = co_await onOwnThread(ask);
        m_isKnown = true;
        if (std::exchange(m_present, present) != present) {
            update();
            Q_EMIT changed();
        }
        // Replaced by a fresh one before it is set, so whoever asks again from here on waits for
        // the next reading.
        if (!m_isOutdated)
            std::exchange(m_areListsRead, {}).set();
    }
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
    // Answers with what is known so far; changed() follows when the reading finds other devices.
    if (!m_isKnown)
        readListsAgain();
    QList<MediaDevice> devices;
    for (const QString &name : kind == MediaDevice::AudioInput ? m_present.microphones : m_present.loudspeakers)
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
    // Without this, signals of the former room would still call update().
    if (m_room)
        m_room->disconnect(this);
    m_room = room;
    if (room) {
        connect(room, &MediaRoom::stateChanged, this, &SystemMediaDevices::update);
        // m_room is already null when this signal comes, so update() closes the room's devices.
        connect(room, &QObject::destroyed, this, &SystemMediaDevices::update);
        connect(room, &MediaRoom::tracksChanged, this, &SystemMediaDevices::update);
        connect(room, &MediaRoom::participantLeft, this, &SystemMediaDevices::update);
    }
    update();
}

std::unique_ptr<SoundDevice> SystemMediaDevices::openMicrophone(std::shared_ptr<MediaSound> sound)
{
    return std::make_unique<SoundDevice>(SoundDevice::Microphone, presentOrAny(m_present.microphones, m_input),
                                         std::move(sound));
}

Task<std::unique_ptr<AudioPlayer>> SystemMediaDevices::makePlayer(std::function<std::vector<qint16>()> read)
{
    // Reading and decoding happen in the thread pool; the player itself is made only after the
    // wait. This object must still exist then, as its clock and mixer are used.
    const auto work = [read] { return std::make_shared<SoundMixer::Sound>(read()); };
    auto sound = co_await inBackground(*QThreadPool::globalInstance(), work);
    co_return std::make_unique<SystemAudioPlayer>(m_clock, m_mixer, std::move(sound));
}

AudioPlayers SystemMediaDevices::notePlayers()
{
    return [this](const QByteArray &note) { return makePlayer([note] { return soundfiles::readNote(note); }); };
}

// Opens and closes devices as the room needs them now. A loudspeaker without anything to play would only keep the
// computer awake.
void SystemMediaDevices::update()
{
    const bool isIn = m_room && (m_room->state() == MediaRoom::Connected || m_room->state() == MediaRoom::Reconnecting);
    const auto sound = isIn ? m_room->sound() : nullptr;
    const bool isSpeaking = sound && m_room->self().track(MediaTrack::Microphone);
    const auto others = isIn ? m_room->others() : QList<const MediaParticipant *>();
    const bool isHearing = std::ranges::any_of(others, [](const MediaParticipant *person) {
        return std::ranges::any_of(person->tracks, &MediaTrack::isSound);
    });
    // This update does what the retry was waiting for.
    m_retry.reset();
    // Forgotten as soon as the user stops speaking, so a new attempt can be reported again.
    m_isMissingReported = m_isMissingReported && isSpeaking;
    run(m_loudspeaker, SoundDevice::Loudspeaker, isHearing ? sound : nullptr);
    run(m_microphone, SoundDevice::Microphone, isSpeaking ? sound : nullptr);
    if (!m_microphone)
        m_patience.reset();
    m_mixer.setLoudspeaker(presentOrAny(m_present.loudspeakers, m_output));
    updateCamera();
}

// Opens the device with this sound, unless it is open already, and closes the one that ran before.
void SystemMediaDevices::run(std::unique_ptr<SoundDevice> &running, SoundDevice::Kind kind,
                             const std::shared_ptr<MediaSound> &sound)
{
    const bool isInput = kind == SoundDevice::Microphone;
    const QString name =
        isInput ? presentOrAny(m_present.microphones, m_input) : presentOrAny(m_present.loudspeakers, m_output);
    // The name is the one after presentOrAny(): when the chosen device is pulled out, it becomes
    // empty and the system's choice is opened. When the device returns, the name differs again and
    // it is reopened.
    if (running && running->is(name, sound))
        return;
    running.reset();
    if (!sound)
        return;
    running = std::make_unique<SoundDevice>(kind, name, sound);
    connect(running.get(), &SoundDevice::ended, this, [this, &running, isInput] {
        running.reset();
        m_retry = m_clock.after(2s, [this] { update(); }); // another program may hold the device for now
        // When the device is really gone, the new list leads to update() without waiting for the
        // retry.
        readListsAgain();
        if (isInput)
            reportMissingMicrophone();
    });
    if (!isInput)
        return;
    // The silent microphone stays open after the report, so its first sound can still arrive and
    // take the report back with microphoneHeard().
    m_patience = m_clock.after(5s, [this] { reportMissingMicrophone(); });
    connect(running.get(), &SoundDevice::flowing, this, [this] {
        m_patience.reset();
        if (std::exchange(m_isMissingReported, false))
            Q_EMIT microphoneHeard();
    });
}

void SystemMediaDevices::updateCamera()
{
    // Unlike sound, the camera may run before the room is connected.
    if (m_room && m_room->state() != MediaRoom::Disconnected && m_room->self().hasOpen(MediaTrack::Camera))
        cameras().run(m_camera);
    else if (m_cameras)
        m_cameras->stop();
}

// The chosen device, or none when it is missing. Until the list is known, it is taken to be there.
QString SystemMediaDevices::presentOrAny(const QStringList &present, const QString &chosen) const
{
    return !m_isKnown || present.contains(chosen) ? chosen : QString();
}

// Can be called by both the timer and the device's end; the flag lets only the first through until
// sound is heard or speaking stops.
void SystemMediaDevices::reportMissingMicrophone()
{
    if (!std::exchange(m_isMissingReported, true))
        Q_EMIT microphoneFailed();
}
