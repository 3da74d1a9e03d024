// The room's assistant, as its staff set it: its name, voice and way of talking, and whether it is in the room.
//
// It belongs to the room's session: what is asked of the service is carried out, also when the panel is closed.
#pragma once

#include "admin/PanelActions.h"

struct AssistantConfig {
    bool isEnabled = false; // the room may have one
    bool isActive = false;  // it is there
    QString botName = "Tavu AI";
    double points = 0; // that it costs to have it there
    QString voiceId = {};
    QString avatarUrl = {};
    QString style = "natural";
};
AssistantConfig readAssistantConfig(const QJsonValue &json);

struct AssistantVoice {
    qint64 id = 0;
    QString voiceId;
    bool isFemale = false;
    QString dialect;
    QString avatarUrl;
};

// What the staff choose
struct AssistantChoice {
    QString botName;
    QString voiceId; // empty: the usual one
    QString style;
};

class RoomAssistant : public QObject
{
    Q_OBJECT

public:
    RoomAssistant(const Ui &ui, PanelActions &actions) : m_ui(ui), m_actions(actions) {}

    const std::optional<AssistantConfig> &config() const { return m_config; }
    const QList<AssistantVoice> &voices() const { return m_voices; }
    const QString &errorText() const { return m_errorText; } // of the latest try to load them
    bool isLoading() const { return m_isLoading; }
    bool isBusy() const { return m_isBusy; } // saving or switching

    void loadAssistantSettings();
    void saveAssistantSettings(const AssistantChoice &choice);
    // What hasn't been saved yet is saved first.
    void toggleRoomAssistant(bool active, const std::optional<AssistantChoice> &unsaved);

    QString assistantText(const QString &key, const QVariantMap &values = {}) const { return m_ui.text("admin.tavu_ai." + key, values); }

Q_SIGNALS:
    void changed();
    void loaded();
    void saved();

private:
    Task<> load();
    Task<> fetchSettings();
    Task<> toggle(bool active, std::optional<AssistantChoice> unsaved);
    Task<bool> save(AssistantChoice choice, bool isSilent);
    Task<Outcome> mergeAndSave(QJsonObject loaded, QJsonObject wanted);
    Task<std::optional<AssistantConfig>> fetchConfig() const;
    void setBusy(bool is);

    const Ui &m_ui;
    PanelActions &m_actions;
    std::optional<AssistantConfig> m_config;
    QList<AssistantVoice> m_voices;
    QString m_errorText;
    bool m_isLoading = false;
    bool m_isBusy = false;
    Scope m_loading;
    Scope m_changing;
};
