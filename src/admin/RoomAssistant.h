// The room's assistant as its staff set it up: name, voice and style, and whether it is in the room.
//
// It belongs to the room's session, so its requests go on when the panel closes.
#pragma once

#include "admin/PanelActions.h"

struct AssistantConfig {
    bool isEnabled = false; // the room may have an assistant
    bool isActive = false;  // the assistant is in the room
    QString botName = "Tavu AI";
    double points = 0; // each minute of the assistant costs some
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

// What the staff can choose
struct AssistantChoice {
    QString botName;
    QString voiceId; // empty for the default voice
    QString style;
};

struct AssistantEdit {
    AssistantChoice loaded; // the values before the user changed them
    AssistantChoice wanted; // and after
};

class RoomAssistant : public QObject
{
    Q_OBJECT

public:
    RoomAssistant(const Ui &ui, PanelActions &actions) : m_ui(ui), m_actions(actions) {}

    const std::optional<AssistantConfig> &config() const { return m_config; }
    const QList<AssistantVoice> &voices() const { return m_voices; }
    const QString &errorText() const { return m_errorText; } // of the latest attempt to load the settings
    bool isLoading() const { return m_isLoading; }
    bool isBusy() const { return m_isBusy; } // while it saves or switches

    void loadAssistantSettings();
    void saveAssistantSettings(const AssistantEdit &edit);
    // Switches the assistant on or off. Before it is switched on, `unsaved` settings are saved.
    void toggleRoomAssistant(bool active, const std::optional<AssistantEdit> &unsaved);

    QString assistantText(const QString &key, const QVariantMap &values = {}) const
    {
        return m_ui.text("admin.tavu_ai." + key, values);
    }

Q_SIGNALS:
    void changed();
    void loaded();
    void saved(const AssistantChoice &sent);

private:
    Task<> load();
    Task<> fetchSettings();
    Task<> toggle(bool active, std::optional<AssistantEdit> unsaved);
    Task<Outcome> save(AssistantEdit edit);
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
