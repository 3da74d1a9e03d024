#include "SettingsDialogs.h"

#include "base/Colors.h"

SettingsDialogs::SettingsDialogs(const Ui &ui, UserSettings &settings, MediaDevices &devices)
    : m_ui(ui), m_settings(settings), m_devices(devices)
{
    connect(&devices, &MediaDevices::changed, this, &SettingsDialogs::devicesChanged);
    connect(&settings, &UserSettings::changed, this, &SettingsDialogs::devicesChanged);
    ui.openers.offer("chat_settings", {.icon = "settings", .text = "login.menu.chat_settings"},
                     [this](const QVariantMap &) { m_dialog.restart(showChatSettingsDialog()); });
}

Task<> SettingsDialogs::showChatSettingsDialog()
{
    Scope looking; // beside the dialog, which must not wait: a sound server that hangs never answers
    looking.run(m_devices.look());
    // A new language rebuilds the whole interface, so the dialog closes first.
    const auto locale = co_await m_ui.dialogs.showAppDialog("ChatSettingsDialog");
    m_question.end();
    if (locale)
        m_ui.texts.setLocale(locale->toString());
}

void SettingsDialogs::pickTextColor()
{
    m_question.restart(askForColor());
}

Task<> SettingsDialogs::askForColor()
{
    const QVariantMap values{{"initialColor", m_settings.textColor()}};
    const auto color = co_await m_ui.dialogs.showAppDialog("ColorPickerDialog", values);
    if (color)
        m_settings.setTextColor(color->value<QColor>());
}

void SettingsDialogs::setSilentPrivateAlerts(bool on)
{
    if (on)
        m_question.restart(askForSilentAlerts());
    else
        m_settings.setSilentPrivateAlerts(false);
}

Task<> SettingsDialogs::askForSilentAlerts()
{
    const Question question{.title = "settings.silent_background_private_enable_title",
                            .text = "settings.silent_background_private_enable_message",
                            .cancel = "settings.cancel",
                            .confirm = "settings.confirm"};
    const bool isSure = co_await m_ui.ask(question);
    if (isSure)
        m_settings.setSilentPrivateAlerts(true);
}

void SettingsDialogs::confirmResetChatSettings()
{
    m_question.restart(askForReset());
}

Task<> SettingsDialogs::askForReset()
{
    const Question question{.title = "settings.reset_dialog_title",
                            .text = "settings.reset_dialog_content",
                            .cancel = "settings.cancel",
                            .confirm = "settings.confirm",
                            .isDangerous = true};
    const bool isSure = co_await m_ui.ask(question);
    if (isSure)
        m_settings.resetChatSettings();
}

QVariantList SettingsDialogs::microphones() const
{
    return choices(MediaDevice::AudioInput, m_settings.preferredAudioInput(), "settings.audio_input_default");
}

QVariantList SettingsDialogs::speakers() const
{
    return choices(MediaDevice::AudioOutput, m_settings.preferredAudioOutput(), "settings.audio_output_default");
}

QVariantList SettingsDialogs::cameras() const
{
    return choices(MediaDevice::VideoInput, m_settings.preferredCamera(), "settings.camera_input_default");
}

QVariantList SettingsDialogs::choices(MediaDevice::Kind kind, const PreferredDevice &chosen,
                                      const QString &standard) const
{
    const QList<MediaDevice> devices = m_devices.list(kind);
    if (devices.isEmpty())
        return {};
    const auto present = findByIdOrName(devices, chosen.id, chosen.label);
    QVariantList choices;
    choices << QVariantMap{{"id", ""}, {"label", m_ui.text(standard)}, {"isChosen", !present}};
    for (const MediaDevice &device : devices) {
        choices << QVariantMap{{"id", device.id},
                               {"label", device.label.isEmpty() ? device.id : device.label},
                               {"isChosen", present && present->id == device.id}};
    }
    return choices;
}

QString SettingsDialogs::labelOf(MediaDevice::Kind kind, const QString &id) const
{
    const QList<MediaDevice> devices = m_devices.list(kind);
    const auto device =
        std::find_if(devices.begin(), devices.end(), [&](const MediaDevice &one) { return one.id == id; });
    return device == devices.end() ? QString() : device->label;
}

void SettingsDialogs::chooseMicrophone(const QString &id)
{
    m_settings.setPreferredAudioInput(id, labelOf(MediaDevice::AudioInput, id));
}

void SettingsDialogs::chooseSpeaker(const QString &id)
{
    m_settings.setPreferredAudioOutput(id, labelOf(MediaDevice::AudioOutput, id));
}

void SettingsDialogs::chooseCamera(const QString &id)
{
    m_settings.setPreferredCamera(id, labelOf(MediaDevice::VideoInput, id));
}

QColor SettingsDialogs::legibleTextColor(const QColor &color)
{
    return ::legibleTextColor(color);
}

bool SettingsDialogs::isLightColor(const QColor &color)
{
    return ::isLightColor(color);
}
