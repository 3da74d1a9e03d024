#include "UserSettings.h"

#include "base/Colors.h"
#include "base/Numbers.h"

Task<> UserSettings::initChatSettings(Clock &clock, Preferences &preferences)
{
    m_preferences = co_await awaitPreferences(clock, preferences);
    if (m_preferences)
        loadChatSettings();
}

void UserSettings::loadAgain()
{
    if (m_preferences)
        loadChatSettings();
}

void UserSettings::loadChatSettings()
{
    const double size = m_preferences->real(m_fontSize.key).value_or(m_fontSize.standard);
    m_fontSize.value = clampBetween(size, smallestFontSize(), largestFontSize());
    for (Switch *flag : std::as_const(m_switches))
        flag->value = m_preferences->boolean(flag->key).value_or(flag->standard);
    for (auto *device : {&m_audioInput, &m_audioOutput, &m_camera})
        device->value = {m_preferences->text(device->key).value_or(QString()),
                         m_preferences->text(device->key + "_label").value_or(QString())};

    const qint64 color = m_preferences->integer(m_textColor.key).value_or(m_textColor.standard);
    m_textColor.value = legibleTextColor(QColor::fromRgba(QRgb(color))).rgba();
    const qint64 alignment = m_preferences->integer(m_bubbleAlignment.key).value_or(m_bubbleAlignment.standard);
    m_bubbleAlignment.value = clampBetween<qint64>(alignment, 0, qint64(BubbleAlignmentMode::AllLeft));
    Q_EMIT changed();
}

void UserSettings::setFontSize(double size)
{
    choose(m_fontSize, clampBetween(size, smallestFontSize(), largestFontSize()));
}

void UserSettings::setTextColor(const QColor &color)
{
    choose(m_textColor, legibleTextColor(color).rgba());
}

void UserSettings::setPreferredDevice(Choice<PreferredDevice> &device, const QString &id, const QString &label)
{
    const QString known = label.trimmed().isEmpty() ? device.value.label : label.trimmed();
    const PreferredDevice chosen{id, id.isEmpty() ? QString() : known};
    if (device.value == chosen)
        return;
    device.value = chosen;
    if (m_preferences) {
        const auto store = [this](const QString &key, const QString &text) {
            text.isEmpty() ? m_preferences->remove(key) : m_preferences->write(key, text);
        };
        store(device.key, chosen.id);
        store(device.key + "_label", chosen.label);
    }
    Q_EMIT changed();
}

void UserSettings::resetChatSettings()
{
    for (Switch *flag : std::as_const(m_switches)) {
        if (flag != &m_showSupportersInDrawer)
            choose(*flag, flag->standard);
    }
    choose(m_fontSize, m_fontSize.standard);
    choose(m_textColor, m_textColor.standard);
    choose(m_bubbleAlignment, m_bubbleAlignment.standard);
    for (auto *device : {&m_audioInput, &m_audioOutput, &m_camera})
        setPreferredDevice(*device, {}, {});
}
