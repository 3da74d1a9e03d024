// Sounds on the chosen loudspeaker.
#pragma once

#include "platform/SoundPlayer.h"

class SystemMediaDevices;

class SystemSoundPlayer : public SoundPlayer
{
public:
    explicit SystemSoundPlayer(SystemMediaDevices &devices) : m_devices(devices) {}

    Task<> play(QString file) override;

private:
    SystemMediaDevices &m_devices;
};
