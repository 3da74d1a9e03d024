// The control panel's tab of the room's assistant. It holds what the user has changed until he saves it.
#pragma once

#include "admin/PanelNeeds.h"

// How long it can stay in the room for its points.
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

    // As the service has it
    Q_PROPERTY(bool isEnabled READ isEnabled NOTIFY changed)
    Q_PROPERTY(bool isActive READ isActive NOTIFY changed)
    Q_PROPERTY(bool hasPoints READ hasPoints NOTIFY changed)
    Q_PROPERTY(QString savedName READ savedName NOTIFY changed)
    Q_PROPERTY(QString runtimeText READ runtimeText NOTIFY changed)

    // As the user wants it
    Q_PROPERTY(QString botName MEMBER m_botName NOTIFY changed)
    Q_PROPERTY(QString voiceId MEMBER m_voiceId NOTIFY changed)
    Q_PROPERTY(QString style MEMBER m_style NOTIFY changed)
    Q_PROPERTY(bool hasChanged READ assistantSettingsChanged NOTIFY changed)
    Q_PROPERTY(QVariantMap voice READ voice NOTIFY changed) // one of the voices; nothing when it isn't among them

    Q_PROPERTY(QVariantList styles READ styles CONSTANT)       // each {id, text, hint, icon}
    Q_PROPERTY(QVariantList voices READ voices NOTIFY loaded)  // each {voiceId, number, gender, dialect, line, picture, isFemale}

public:
    explicit AssistantSettings(const PanelNeeds &needs);

    bool isKnown() const { return m_isKnown; }
    bool isLoading() const { return m_needs.assistant->isLoading(); }
    QString errorText() const { return m_needs.assistant->errorText(); }
    bool isBusy() const { return m_needs.assistant->isBusy(); }
    bool isEnabled() const { return config().isEnabled; }
    bool isActive() const { return config().isActive; }
    bool hasPoints() const { return config().points > 0; }
    QString savedName() const { return config().botName; }
    QString runtimeText() const { return assistantRuntimeText(*m_needs.assistant, config().points); }

    bool assistantSettingsChanged() const;
    QVariantMap voice() const;
    QVariantList styles() const;
    QVariantList voices() const;

    Q_INVOKABLE void reload() { m_needs.assistant->loadAssistantSettings(); }
    Q_INVOKABLE void discardAssistantChanges();
    Q_INVOKABLE void save() { m_needs.assistant->saveAssistantSettings(choice()); }
    Q_INVOKABLE void toggleRoomAssistant(bool active);

Q_SIGNALS:
    void changed();
    void loaded();

private:
    AssistantConfig config() const { return m_needs.assistant->config().value_or(AssistantConfig()); }
    AssistantChoice choice() const { return {m_botName.trimmed(), m_voiceId, m_style}; }
    QVariantMap shown(const AssistantVoice &voice) const;

    const PanelNeeds m_needs;
    bool m_isKnown = false;      // since the tab was opened
    bool m_keepsChanges = false; // when it is loaded anew
    QString m_botName;
    QString m_voiceId;
    QString m_style;
};
