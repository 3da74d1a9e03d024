// The control panel's tab for the room's assistant. It keeps the user's changes until he saves them.
#pragma once

#include "admin/PanelNeeds.h"

// How long the points let the assistant stay in the room.
QString assistantRuntimeText(const RoomAssistant &assistant, double points);

class AssistantSettings : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("tabs are made by AdminPanel")
    Q_PROPERTY(bool isKnown READ isKnown NOTIFY changed)
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)
    Q_PROPERTY(bool isBusy READ isBusy NOTIFY changed)

    // The settings as the service has stored them
    Q_PROPERTY(bool isEnabled READ isEnabled NOTIFY changed)
    Q_PROPERTY(bool isActive READ isActive NOTIFY changed)
    Q_PROPERTY(bool hasPoints READ hasPoints NOTIFY changed)
    Q_PROPERTY(QString savedName READ savedName NOTIFY changed)
    Q_PROPERTY(QString runtimeText READ runtimeText NOTIFY changed)

    // The settings as the user has changed them
    Q_PROPERTY(int longestName READ longestName CONSTANT) // in characters
    Q_PROPERTY(QString botName MEMBER m_botName NOTIFY changed)
    Q_PROPERTY(QString voiceId MEMBER m_voiceId NOTIFY changed)
    Q_PROPERTY(QString style MEMBER m_style NOTIFY changed)
    Q_PROPERTY(bool isEdited READ assistantSettingsChanged NOTIFY changed)
    Q_PROPERTY(bool hasChanged READ hasChanged NOTIFY changed) // and it isn't being saved
    // The chosen one of `voices`. When it isn't among them, a standard voice with only {line, picture, isFemale}.
    Q_PROPERTY(QVariantMap voice READ voice NOTIFY changed)

    Q_PROPERTY(QVariantList styles READ styles CONSTANT) // each {id, text, hint, icon}
    // Each {voiceId, number, gender, dialect, line, picture, isFemale}
    Q_PROPERTY(QVariantList voices READ voices NOTIFY loaded)

public:
    explicit AssistantSettings(const PanelNeeds &needs);

    bool isKnown() const { return m_isKnown; }
    bool isLoading() const { return m_needs.assistant->isLoading(); }
    QString errorText() const { return m_needs.assistant->errorText(); }
    bool isBusy() const { return m_needs.assistant->isBusy(); }
    static int longestName() { return RoomAssistant::longestName; }
    bool isEnabled() const { return config().isEnabled; }
    bool isActive() const { return config().isActive; }
    bool hasPoints() const { return config().points > 0; }
    QString savedName() const { return config().botName; }
    QString runtimeText() const { return assistantRuntimeText(*m_needs.assistant, config().points); }

    bool assistantSettingsChanged() const;
    bool hasChanged() const { return !isBusy() && assistantSettingsChanged(); }
    QVariantMap voice() const;
    QVariantList styles() const;
    QVariantList voices() const;

    Q_INVOKABLE void reload() { m_needs.assistant->loadAssistantSettings(); }
    Q_INVOKABLE void discardAssistantChanges();
    Q_INVOKABLE void save() { m_needs.assistant->order({edit(), std::nullopt, this}); }
    Q_INVOKABLE void toggleRoomAssistant(bool active);

Q_SIGNALS:
    void changed();
    void loaded();

private:
    AssistantConfig config() const { return m_needs.assistant->config().value_or(AssistantConfig()); }
    AssistantEdit edit() const { return {m_loaded, {m_botName.trimmed(), m_voiceId, m_style}}; }
    void followOthers();
    void takeUnsaved();
    QVariantMap shown(const AssistantVoice &voice) const;

    const PanelNeeds m_needs;
    bool m_isKnown = false; // the settings were loaded since the tab was opened
    AssistantChoice m_loaded; // each value as it was when the user began to change it
    QString m_botName;
    QString m_voiceId;
    QString m_style;
};
