// The dialog of the user's preferences. Its controls set UserSettings themselves. This class has only the settings that
// need a question first, and the lists of devices.
#pragma once

#include "base/AppWide.h"
#include "platform/MediaDevices.h"
#include "services/UserSettings.h"
#include "ui/Ui.h"

class SettingsDialogs : public QObject, public AppWide<SettingsDialogs>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

    // Each device as {id, label, isChosen}; the first stands for the system's own choice.
    Q_PROPERTY(QVariantList microphones READ microphones NOTIFY devicesChanged)
    Q_PROPERTY(QVariantList speakers READ speakers NOTIFY devicesChanged)
    Q_PROPERTY(QVariantList cameras READ cameras NOTIFY devicesChanged)

public:
    SettingsDialogs(const Ui &ui, UserSettings &settings, MediaDevices &devices);

    Q_INVOKABLE void pickTextColor();
    Q_INVOKABLE void setSilentPrivateAlerts(bool on);
    Q_INVOKABLE void confirmResetChatSettings();

    QVariantList microphones() const;
    QVariantList speakers() const;
    QVariantList cameras() const;
    Q_INVOKABLE void chooseMicrophone(const QString &id);
    Q_INVOKABLE void chooseSpeaker(const QString &id);
    Q_INVOKABLE void chooseCamera(const QString &id);

    // The colour that texts get when this one is chosen: black, when it is too light.
    Q_INVOKABLE static QColor legibleTextColor(const QColor &color);
    Q_INVOKABLE static bool isLightColor(const QColor &color);

Q_SIGNALS:
    void devicesChanged();

private:
    Task<> showChatSettingsDialog();
    Task<> askForColor();
    Task<> askForSilentAlerts();
    Task<> askForReset();
    QVariantList choices(MediaDevice::Kind kind, const PreferredDevice &chosen, const QString &standard) const;
    QString labelOf(MediaDevice::Kind kind, const QString &id) const;

    const Ui &m_ui;
    UserSettings &m_settings;
    MediaDevices &m_devices;
    Scope m_dialog;
    Scope m_question; // shown above the dialog
};
