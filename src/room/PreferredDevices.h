// Keeps the microphone and the loudspeaker in use that the user chose, whenever they are there, during one
// stay.
#pragma once

#include "platform/MediaDevices.h"
#include "services/ChatSettings.h"

class PreferredDevices : public QObject
{
    Q_OBJECT

public:
    PreferredDevices(MediaDevices &devices, ChatSettings &settings) : m_devices(devices), m_settings(settings)
    {
    }

    void begin();

private:
    void apply();

    MediaDevices &m_devices;
    ChatSettings &m_settings;
};
