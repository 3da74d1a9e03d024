#include "PreferredDevices.h"

void PreferredDevices::begin()
{
    connect(&m_devices, &MediaDevices::changed, this, &PreferredDevices::apply);
    connect(&m_settings, &UserSettings::changed, this, &PreferredDevices::apply);
    apply();
}

// The system may have given a device another id since the user chose it. It is then found by its name,
// and the new id is stored.
void PreferredDevices::apply()
{
    const PreferredDevice input = m_settings.preferredAudioInput();
    const auto microphone = findByIdOrName(m_devices.list(MediaDevice::AudioInput), input.id, input.label);
    m_devices.selectInput(microphone ? microphone->id : QString());
    if (microphone)
        m_settings.setPreferredAudioInput(microphone->id, microphone->label);

    const PreferredDevice output = m_settings.preferredAudioOutput();
    const auto loudspeaker = findByIdOrName(m_devices.list(MediaDevice::AudioOutput), output.id, output.label);
    m_devices.selectOutput(loudspeaker ? loudspeaker->id : QString());
    if (loudspeaker)
        m_settings.setPreferredAudioOutput(loudspeaker->id, loudspeaker->label);
}
