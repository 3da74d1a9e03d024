// Keeps the user's preferred microphone and loudspeaker selected whenever they are plugged in, during one stay.
#pragma once

#include "platform/MediaDevices.h"
#include "services/UserSettings.h"

class PreferredDevices : public QObject
{
    Q_OBJECT

public:
    PreferredDevices(MediaDevices &devices, UserSettings &settings) : m_devices(devices), m_settings(settings) {}

    void begin();

private:
    void apply();

    MediaDevices &m_devices;
    UserSettings &m_settings;
};
