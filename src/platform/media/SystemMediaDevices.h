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

    // The chosen ones for what isn't the room's. Reading a sound takes a while, so that is done on another thread; the
    // player throws a FailureError when it isn't one.
    std::unique_ptr<SoundDevice> openMicrophone(std::shared_ptr<MediaSound> sound);
    Task<std::unique_ptr<AudioPlayer>> makePlayer(std::function<std::vector<qint16>()> read);
    AudioPlayers notePlayers();
    SoundMixer &mixer() { return m_mixer; }

    Clock &clock() { return m_clock; }

private:
    QString presentOrAny(const QStringList &present, const QString &chosen) const;
    CameraDevices &cameras();
    void refresh();
    Task<> lookUp();
    void run(std::unique_ptr<SoundDevice> &running, SoundDevice::Kind kind, const std::shared_ptr<MediaSound> &sound);
    void update();
    void updateCamera();
    void missMicrophone();

    Clock &m_clock;
    std::unique_ptr<CameraDevices> m_cameras; // made with the first question, as that takes a while
    QPointer<MediaRoom> m_room;
    QString m_input, m_output, m_camera; // as chosen
    SoundDevices::Names m_present;
    bool m_isKnown = false;   // what is present
    bool m_isOutdated = false; // since it was last asked for
    Eventual<> m_looked;

    std::unique_ptr<SoundDevice> m_microphone, m_loudspeaker; // the room's
    bool m_isMissed = false; // the microphone; the user is told once for each time that he loses it
    Clock::Timer m_patience; // with a microphone that gives nothing
    Clock::Timer m_retry;
    SoundMixer m_mixer;
    Scope m_looking;
};
