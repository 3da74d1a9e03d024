// Records with the system's microphones.
#pragma once

#include "platform/VoiceRecorder.h"

class SystemMediaDevices;

class SystemVoiceRecorder : public VoiceRecorder
{
public:
    explicit SystemVoiceRecorder(SystemMediaDevices &devices) : m_devices(devices) {}

    Task<std::shared_ptr<Recording>> record() override;

private:
    SystemMediaDevices &m_devices;
};
