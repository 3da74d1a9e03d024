// The devices that the system has.
#pragma once

#include "CameraDevices.h"
#include "SoundDevices.h"

#include "base/Clock.h"
#include "platform/AudioPlayer.h"

#include <QPointer>

class SystemMediaDevices : public MediaDevices
{
    Q_OBJECT

public:
    explicit SystemMediaDevices(Clock &clock, QObject *parent = nullptr);

    QList<MediaDevice> list(MediaDevice::Kind kind) override;
    void selectInput(const QString &id) override;
    void selectOutput(const QString &id) override;
    void selectCamera(const QString &id) override;
    void connectTo(MediaRoom *room) override;

    // The ones that were chosen, for what isn't the room's. Empty: the system's own choice; nothing: there is none.
    std::optional<QString> microphone() { return presentOrAny(soundDevices().microphones(), m_input); }
    AudioPlayers audioPlayers();
    std::optional<QString> loudspeaker() { return presentOrAny(soundDevices().loudspeakers(), m_output); }

private:
    static std::optional<QString> presentOrAny(const QStringList &present, const QString &chosen);
    SoundDevices &soundDevices();
    CameraDevices &cameras();
    void update();
    void updateCamera();
    void missMicrophone();
    void retry();

    Clock &m_clock;
    std::unique_ptr<CameraDevices> m_cameras; // made with the first question, as that takes a while
    QPointer<MediaRoom> m_room;
    QString m_input, m_output, m_camera; // as chosen
    bool m_isSpeaking = false;
    bool m_isMissed = false; // the microphone; the user is told once each time that he speaks
    Clock::Timer m_retry;
    std::unique_ptr<SoundDevices> m_sound; // too
};
