// The room's assistant as its staff set it up: name, voice and style, and whether it is in the room.
//
// What the user changes belongs to his account, and goes on when the panel closes or he leaves the room.
#pragma once

#include "admin/PanelActions.h"
#include "admin/UnsavedForms.h"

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

// What the user orders: to save his changes, to switch the assistant on or off, or both in this order
struct AssistantOrder {
    std::optional<AssistantEdit> edit;
    std::optional<bool> active;
    QPointer<QObject> view; // where he did it, until he closes that
};

// What has become of an order about the assistant, and how it is set up then, if the service has told it.
struct AssistantChange {
    Outcome outcome;
    std::optional<AssistantConfig> config = {};
};

class RoomAssistant : public QObject
{
    Q_OBJECT

public:
    RoomAssistant(const Ui &ui, PanelActions &actions, const UnsavedForms &unsaved);

    static constexpr int longestName = 40; // in characters
    static constexpr const char *settings = "records/assistant"; // for ModerationCalls::matter()

    const std::optional<AssistantConfig> &config() const { return m_config; }
    const QList<AssistantVoice> &voices() const { return m_voices; }
    const QString &errorText() const { return m_errorText; } // of the latest attempt to load the settings
    bool isLoading() const { return m_isLoading; }
    bool isBusy() const { return m_ui.changes.isUnderWay(matter()); } // while it saves or switches
    QString matter() const { return m_actions.calls().matter(settings); }

    void loadAssistantSettings();
    void order(const AssistantOrder &order);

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
    Task<> pursue(AssistantOrder order);

    const Ui &m_ui;
    PanelActions &m_actions;
    std::optional<AssistantConfig> m_config;
    QList<AssistantVoice> m_voices;
    QString m_errorText;
    bool m_isLoading = false;
    const UnsavedForms m_unsaved;
    Scope m_loading;
    Scope m_changing;
};
