// What the user chose for display, sound and devices. Each choice is stored as it is made.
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

class UserSettings : public QObject, public AppWide<UserSettings>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(double fontSize READ fontSize WRITE setChatFontSize NOTIFY changed)
    Q_PROPERTY(bool boldText READ boldText WRITE setBoldText NOTIFY changed)
    Q_PROPERTY(QColor textColor READ textColor WRITE setChatTextColor NOTIFY changed)
    Q_PROPERTY(bool darkMode READ darkMode WRITE setDarkMode NOTIFY changed)
    Q_PROPERTY(bool useAppFont READ useAppFont WRITE setUseAppFont NOTIFY changed)
    Q_PROPERTY(bool muteSoundsWhileTalking READ muteSoundsWhileTalking WRITE setMuteSoundsWhileTalking NOTIFY changed)
    Q_PROPERTY(bool showJoinLeaveMessages READ showJoinLeaveMessages WRITE setShowJoinLeaveMessages NOTIFY changed)
    Q_PROPERTY(bool showJoinLeaveNotifications READ showJoinLeaveNotifications WRITE setShowJoinLeaveNotifications
                   NOTIFY changed)
    Q_PROPERTY(bool muteAllSoundNotifications READ muteAllSoundNotifications WRITE setMuteAllSoundNotifications NOTIFY
                   changed)
    Q_PROPERTY(bool silentPrivateAlerts READ silentPrivateAlerts WRITE setSilentPrivateAlerts NOTIFY changed)
    Q_PROPERTY(Tavu::BubbleAlignmentMode bubbleAlignment READ bubbleAlignment WRITE setBubbleAlignment NOTIFY changed)
    Q_PROPERTY(bool showAiFriendInDrawer READ showAiFriendInDrawer WRITE setShowAiFriendInDrawer NOTIFY changed)
    Q_PROPERTY(bool showGamesInDrawer READ showGamesInDrawer WRITE setShowGamesInDrawer NOTIFY changed)
    Q_PROPERTY(bool showSupportersInDrawer READ showSupportersInDrawer WRITE setShowSupportersInDrawer NOTIFY changed)
    Q_PROPERTY(bool clickableLinks READ clickableLinks WRITE setClickableLinks NOTIFY changed)

public:
    static constexpr double smallestFont = 16;
    static constexpr double largestFont = 30;

    explicit UserSettings(QObject *parent) : QObject(parent) {}

    // Reads what is stored. Before, and when the store can't be reached, choices hold until the program ends.
    Task<> initChatSettings(Clock &clock, Preferences &preferences);

    double fontSize() const { return m_fontSize.value; }
    void setChatFontSize(double size);
    Q_INVOKABLE void increaseChatFontSize() { setChatFontSize(fontSize() + 1); }
    Q_INVOKABLE void decreaseChatFontSize() { setChatFontSize(fontSize() - 1); }
    Q_INVOKABLE void resetChatFontSize() { setChatFontSize(m_fontSize.standard); }

    QColor textColor() const { return QColor::fromRgba(QRgb(m_textColor.value)); }
    void setChatTextColor(const QColor &color); // a colour too light to be read becomes black

    BubbleAlignmentMode bubbleAlignment() const { return BubbleAlignmentMode(m_bubbleAlignment.value); }
    void setBubbleAlignment(BubbleAlignmentMode mode) { choose(m_bubbleAlignment, qint64(mode)); }

    bool boldText() const { return m_boldText.value; }
    void setBoldText(bool on) { choose(m_boldText, on); }
    bool darkMode() const { return m_darkMode.value; }
    void setDarkMode(bool on) { choose(m_darkMode, on); }
    bool useAppFont() const { return m_useAppFont.value; }
    void setUseAppFont(bool on) { choose(m_useAppFont, on); }
    bool muteSoundsWhileTalking() const { return m_muteSoundsWhileTalking.value; }
    void setMuteSoundsWhileTalking(bool on) { choose(m_muteSoundsWhileTalking, on); }
    bool showJoinLeaveMessages() const { return m_showJoinLeaveMessages.value; }
    void setShowJoinLeaveMessages(bool on) { choose(m_showJoinLeaveMessages, on); }
    bool showJoinLeaveNotifications() const { return m_showJoinLeaveNotifications.value; }
    void setShowJoinLeaveNotifications(bool on) { choose(m_showJoinLeaveNotifications, on); }
    bool muteAllSoundNotifications() const { return m_muteAllSoundNotifications.value; }
    void setMuteAllSoundNotifications(bool on) { choose(m_muteAllSoundNotifications, on); }
    bool silentPrivateAlerts() const { return m_silentPrivateAlerts.value; } // while the window is in the background
    void setSilentPrivateAlerts(bool on) { choose(m_silentPrivateAlerts, on); }
    bool showAiFriendInDrawer() const { return m_showAiFriendInDrawer.value; }
    void setShowAiFriendInDrawer(bool on) { choose(m_showAiFriendInDrawer, on); }
    bool showGamesInDrawer() const { return m_showGamesInDrawer.value; }
    void setShowGamesInDrawer(bool on) { choose(m_showGamesInDrawer, on); }
    bool showSupportersInDrawer() const { return m_showSupportersInDrawer.value; }
    void setShowSupportersInDrawer(bool on) { choose(m_showSupportersInDrawer, on); }
    bool clickableLinks() const { return m_clickableLinks.value; }
    void setClickableLinks(bool on) { choose(m_clickableLinks, on); }

    // Without a label the one that is stored stays.
    const PreferredDevice &preferredAudioInput() const { return m_audioInput.value; }
    void savePreferredAudioInput(const QString &id, const QString &label) { savePreferredDevice(m_audioInput, id, label); }
    const PreferredDevice &preferredAudioOutput() const { return m_audioOutput.value; }
    void setPreferredAudioOutput(const QString &id, const QString &label) { savePreferredDevice(m_audioOutput, id, label); }
    const PreferredDevice &preferredCamera() const { return m_camera.value; }
    void setPreferredCamera(const QString &id, const QString &label) { savePreferredDevice(m_camera, id, label); }

    // All but the drawer's entry for supporters.
    void resetChatSettings();

Q_SIGNALS:
    void changed();

private:
    template <typename T>
    struct Choice {
        Choice(const char *key, T standard) : key(key), standard(standard), value(standard) {}

        const QString key;
        const T standard;
        T value;
    };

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
    void loadFontSize();
    void savePreferredDevice(Choice<PreferredDevice> &device, const QString &id, const QString &label);

    Choice<double> m_fontSize{"chat_font_size", 24};
    Choice<bool> m_boldText{"chat_bold_text", false};
    Choice<qint64> m_textColor{"chat_text_color", 0xFF000000};
    Choice<bool> m_darkMode{"chat_dark_mode", false};
    Choice<bool> m_useAppFont{"chat_use_app_font", true};
    Choice<bool> m_muteSoundsWhileTalking{"chat_mute_sounds_while_talking", true};
    Choice<bool> m_showJoinLeaveMessages{"chat_show_join_leave_messages", true};
    Choice<bool> m_showJoinLeaveNotifications{"chat_show_join_leave_notifications", false};
    Choice<bool> m_muteAllSoundNotifications{"chat_mute_all_sound_notifications", false};
    Choice<bool> m_silentPrivateAlerts{"chat_silent_background_private_alerts", false};
    Choice<PreferredDevice> m_audioInput{"chat_preferred_audio_input", {}};
    Choice<PreferredDevice> m_audioOutput{"chat_preferred_audio_output", {}};
    Choice<PreferredDevice> m_camera{"chat_preferred_camera", {}};
    Choice<qint64> m_bubbleAlignment{"chat_bubble_alignment", qint64(BubbleAlignmentMode::Standard)};
    Choice<bool> m_showAiFriendInDrawer{"chat_show_ai_friend_in_drawer", true};
    Choice<bool> m_showGamesInDrawer{"chat_show_games_in_drawer", true};
    Choice<bool> m_showSupportersInDrawer{"chat_show_supporters_in_drawer", true};
    Choice<bool> m_clickableLinks{"chat_clickable_links", true};

    Preferences *m_preferences = nullptr; // once they are loaded
};
