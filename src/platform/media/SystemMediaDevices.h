// The devices that the system has.
#pragma once

#include "SoundDevices.h"

#include "base/Clock.h"
#include "platform/MediaDevices.h"

#include <QMediaDevices>
#include <QPointer>

class SystemMediaDevices : public MediaDevices
{
    Q_OBJECT

public:
    explicit SystemMediaDevices(Clock &clock, QObject *parent = nullptr);

    QList<MediaDevice> list(MediaDevice::Kind kind) override;
    void selectInput(const QString &id) override;
    void selectOutput(const QString &id) override;
    void connectTo(MediaRoom *room) override;

private:
    SoundDevices &soundDevices();
    void update();
    void missMicrophone();
    void retry();

    Clock &m_clock;
    std::unique_ptr<QMediaDevices> m_cameras; // made with the first question, as that takes a while
    QPointer<MediaRoom> m_room;
    QString m_input, m_output; // as chosen
    bool m_isSpeaking = false;
    bool m_isMissed = false; // the microphone; the user is told once each time that he speaks
    Clock::Timer m_retry;
    std::unique_ptr<SoundDevices> m_sound; // too
};
