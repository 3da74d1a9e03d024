// The form with which staff add somebody to the room's list of members: his name, his account and his role.
#pragma once

#include "admin/ModerationCalls.h"
#include "admin/PanelActions.h"
#include "ui/DialogState.h"

class NewMember : public DialogState
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made for each opening")
    Q_PROPERTY(QVariantList roles READ roles CONSTANT) // the roles that the user may give, each {role, text, color}
    Q_PROPERTY(int role READ role WRITE selectNewMemberRole NOTIFY changed)
    Q_PROPERTY(bool isCustom READ isCustom NOTIFY changed) // his rights differ from those of his role
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)
    Q_PROPERTY(bool isSending READ isSending NOTIFY changed)

public:
    NewMember(const Ui &ui, const PanelActions &actions, const QString &actor, const AdminPermissions &may);

    QVariantList roles() const;
    int role() const { return m_role; }
    bool isCustom() const { return newMemberPermissions() != defaultPermissionMask(m_role); }
    const QString &errorText() const { return m_errorText; }
    bool isSending() const { return m_isSending; }

    void selectNewMemberRole(int role);
    Q_INVOKABLE void customizeNewMemberPermissions(const QString &name);
    Q_INVOKABLE void useDefault() { selectNewMemberRole(m_role); }
    Q_INVOKABLE void submitAddMember(const QString &name, const QString &userId);

Q_SIGNALS:
    void changed();
    void added(const QString &name);

private:
    Permissions newMemberPermissions() const { return m_custom.value_or(defaultPermissionMask(m_role)); }
    Task<> submit(QString name, qint64 userId);
    Task<std::optional<QStringList>> accountsNamed(QString name) const;
    void show(bool isSending, const QString &errorText);

    const Ui &m_ui;
    const ModerationCalls m_calls;
    const RoomRecords m_records;
    const QString m_actor;
    const AdminPermissions m_may;
    int m_role = 0;
    std::optional<Permissions> m_custom;
    QString m_errorText;
    bool m_isSending = false;
    Scope m_flows;
};
