// Keeps the microphone and the loudspeaker in use that the user chose, whenever they are there, during one
// stay.
#pragma once

#include "platform/MediaDevices.h"
#include "services/UserSettings.h"

class PreferredDevices : public QObject
{
    Q_OBJECT

public:
    PreferredDevices(MediaDevices &devices, UserSettings &settings) : m_devices(devices), m_settings(settings)
    {
    }

    void begin();

private:
    void apply();

    MediaDevices &m_devices;
    UserSettings &m_settings;
};
