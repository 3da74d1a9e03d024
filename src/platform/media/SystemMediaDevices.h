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

    QList<MediaDevice> list(MediaDevice::Kind kind) const override;
    void selectInput(const QString &id) override;
    void selectOutput(const QString &id) override;
    void connectTo(MediaRoom *room) override;

private:
    void update();
    void missMicrophone();
    void retry();

    Clock &m_clock;
    QMediaDevices m_cameras;
    QPointer<MediaRoom> m_room;
    QString m_input, m_output; // as chosen
    bool m_isSpeaking = false;
    bool m_isMissed = false; // the microphone; the user is told once each time that he speaks
    Clock::Timer m_retry;
    SoundDevices m_sound;
};
