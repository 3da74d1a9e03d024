// What the user chose for display, sound and devices. Each choice is stored as it is made.
//
// A new switch is a line below, one in settings/ChatSettingsDialog.qml, and its key in PersonalPreferences.cpp.
#pragma once

#include "base/AppWide.h"
#include "base/Enumerations.h"
#include "platform/Preferences.h"

#include <QColor>

// One the user picked from a list. The system may call it by another identifier next time, so its label is kept too.
struct PreferredDevice {
    QString id = {}; // empty: the system's own choice
    QString label = {};

    bool operator==(const PreferredDevice &) const = default;
};

// The property of a setting that is on or off, and the key under which it is stored.
// clang-format off
#define USER_SWITCH(name, setName, key, standard) \
    Q_PROPERTY(bool name READ name WRITE setName NOTIFY changed) \
public: \
    bool name() const { return m_##name.value; } \
    void setName(bool on) { choose(m_##name, on); } \
\
private: \
    Switch m_##name{m_switches, key, standard};
// clang-format on

class UserSettings : public QObject, public AppWide<UserSettings>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

    template <typename T>
    struct Choice {
        QString key;
        T standard;
        T value = standard;
    };
    struct Switch : Choice<bool> {
        Switch(QList<Switch *> &all, const char *key, bool standard) : Choice{key, standard} { all << this; }
    };
    QList<Switch *> m_switches;

    USER_SWITCH(boldText, setBoldText, "chat_bold_text", false)
    USER_SWITCH(darkMode, setDarkMode, "chat_dark_mode", false)
    USER_SWITCH(useAppFont, setUseAppFont, "chat_use_app_font", true)
    USER_SWITCH(muteSoundsWhileTalking, setMuteSoundsWhileTalking, "chat_mute_sounds_while_talking", true)
    USER_SWITCH(showJoinLeaveMessages, setShowJoinLeaveMessages, "chat_show_join_leave_messages", true)
    USER_SWITCH(showJoinLeaveNotifications, setShowJoinLeaveNotifications, "chat_show_join_leave_notifications", false)
    USER_SWITCH(muteAllSoundNotifications, setMuteAllSoundNotifications, "chat_mute_all_sound_notifications", false)
    USER_SWITCH(silentPrivateAlerts, setSilentPrivateAlerts, "chat_silent_background_private_alerts",
                false) // while the window is in the background
    USER_SWITCH(showAiFriendInDrawer, setShowAiFriendInDrawer, "chat_show_ai_friend_in_drawer", true)
    USER_SWITCH(showGamesInDrawer, setShowGamesInDrawer, "chat_show_games_in_drawer", true)
    USER_SWITCH(showSupportersInDrawer, setShowSupportersInDrawer, "chat_show_supporters_in_drawer", true)
    USER_SWITCH(clickableLinks, setClickableLinks, "chat_clickable_links", true)

    Q_PROPERTY(double fontSize READ fontSize WRITE setFontSize NOTIFY changed)
    Q_PROPERTY(double smallestFontSize READ smallestFontSize CONSTANT)
    Q_PROPERTY(double largestFontSize READ largestFontSize CONSTANT)
    Q_PROPERTY(double standardFontSize READ standardFontSize CONSTANT)
    Q_PROPERTY(QColor textColor READ textColor WRITE setTextColor NOTIFY changed)
    Q_PROPERTY(Tavu::BubbleAlignmentMode bubbleAlignment READ bubbleAlignment WRITE setBubbleAlignment NOTIFY changed)
    // On which side bubbles stand: the user's own, and those of the others
    Q_PROPERTY(bool ownAtRight READ ownAtRight NOTIFY changed)
    Q_PROPERTY(bool othersAtRight READ othersAtRight NOTIFY changed)

public:
    explicit UserSettings(QObject *parent) : QObject(parent) {}

    // Reads what is stored. Until then, and when the store can't be reached, choices last until the program ends.
    Task<> initChatSettings(Clock &clock, Preferences &preferences);
    void loadAgain(); // another account's

    static constexpr double smallestFontSize() { return 16; }
    static constexpr double largestFontSize() { return 30; }
    static constexpr double standardFontSize() { return 24; }
    double fontSize() const { return m_fontSize.value; }
    void setFontSize(double size);

    QColor textColor() const { return QColor::fromRgba(QRgb(m_textColor.value)); }
    void setTextColor(const QColor &color); // a colour too light to be read becomes black

    BubbleAlignmentMode bubbleAlignment() const { return BubbleAlignmentMode(m_bubbleAlignment.value); }
    void setBubbleAlignment(BubbleAlignmentMode mode) { choose(m_bubbleAlignment, qint64(mode)); }
    bool ownAtRight() const { return bubbleAlignment() != BubbleAlignmentMode::AllLeft; }
    bool othersAtRight() const { return bubbleAlignment() == BubbleAlignmentMode::AllRight; }

    // Without a label the stored one is kept.
    const PreferredDevice &preferredAudioInput() const { return m_audioInput.value; }
    void setPreferredAudioInput(const QString &id, const QString &label)
    {
        setPreferredDevice(m_audioInput, id, label);
    }
    const PreferredDevice &preferredAudioOutput() const { return m_audioOutput.value; }
    void setPreferredAudioOutput(const QString &id, const QString &label)
    {
        setPreferredDevice(m_audioOutput, id, label);
    }
    const PreferredDevice &preferredCamera() const { return m_camera.value; }
    void setPreferredCamera(const QString &id, const QString &label) { setPreferredDevice(m_camera, id, label); }

    // Agreed: all but the drawer's entry for supporters.
    void resetChatSettings();

Q_SIGNALS:
    void changed();

private:
    template <typename T>
    void choose(Choice<T> &choice, const std::type_identity_t<T> &value)
    {
        if (choice.value == value)
            return;
        choice.value = value;
        if (m_preferences)
            m_preferences->write(choice.key, value);
        Q_EMIT changed();
    }

    void loadChatSettings();
    void setPreferredDevice(Choice<PreferredDevice> &device, const QString &id, const QString &label);

    Choice<double> m_fontSize{"chat_font_size", standardFontSize()};
    Choice<qint64> m_textColor{"chat_text_color", 0xFF000000};
    Choice<PreferredDevice> m_audioInput{"chat_preferred_audio_input", {}};
    Choice<PreferredDevice> m_audioOutput{"chat_preferred_audio_output", {}};
    Choice<PreferredDevice> m_camera{"chat_preferred_camera", {}};
    Choice<qint64> m_bubbleAlignment{"chat_bubble_alignment", qint64(BubbleAlignmentMode::Standard)};

    Preferences *m_preferences = nullptr; // null until the stored settings are read
};
