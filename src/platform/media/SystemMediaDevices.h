// The devices that the system has.
#pragma once

#include "CameraDevices.h"
#include "SoundMixer.h"

#include "platform/AudioPlayer.h"

#include <QPointer>

class SystemMediaDevices : public MediaDevices
{
    Q_OBJECT

public:
    explicit SystemMediaDevices(Clock &clock, QObject *parent = nullptr);

    QList<MediaDevice> list(MediaDevice::Kind kind) override;
    Task<> look() override;
    void selectInput(const QString &id) override;
    void selectOutput(const QString &id) override;
    void selectCamera(const QString &id) override;
    void connectTo(MediaRoom *room) override;

    // The chosen devices, for sounds outside the room. The player reads its sound on another thread, as that takes a
    // while, and throws a FailureError when it can't.
    std::unique_ptr<SoundDevice> openMicrophone(std::shared_ptr<MediaSound> sound);
    Task<std::unique_ptr<AudioPlayer>> makePlayer(std::function<std::vector<qint16>()> read);
    AudioPlayers notePlayers();
    SoundMixer &mixer() { return m_mixer; }

    Clock &clock() { return m_clock; }

private:
    QString presentOrAny(const QStringList &present, const QString &chosen) const;
    CameraDevices &cameras();
    void readListsAgain();
    Task<> readLists();
    void run(std::unique_ptr<SoundDevice> &running, SoundDevice::Kind kind, const std::shared_ptr<MediaSound> &sound);
    void update();
    void updateCamera();
    void reportMissingMicrophone();

    Clock &m_clock;
    std::unique_ptr<CameraDevices> m_cameras; // made when it is first needed, as that takes a while
    QPointer<MediaRoom> m_room;
    QString m_input, m_output, m_camera; // the ids of the chosen devices
    SoundDevices::Names m_present;
    bool m_isKnown = false; // the list of present devices was read
    bool m_isOutdated = false; // devices have changed since the list was asked for
    Eventual<> m_areListsRead; // set when the reading that was asked for last is done

    std::unique_ptr<SoundDevice> m_microphone, m_loudspeaker; // those that the room uses
    bool m_isMissingReported = false; // the user was told that his microphone is missing: once for each time he speaks
    Clock::Timer m_patience; // ends the wait for a microphone that gives no sound
    Clock::Timer m_retry;
    SoundMixer m_mixer;
    Scope m_reading;
};
