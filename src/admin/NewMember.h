// The form with which staff add somebody to the room's list of members: his name, his account and his role.
#pragma once

#include "admin/MemberOrders.h"
#include "ui/DialogState.h"
#include "ui/Sending.h"

class NewMember : public DialogState
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made for each opening")
    Q_PROPERTY(QVariantList roles READ roles CONSTANT) // the roles that the user may give, each {role, text, color}
    Q_PROPERTY(int role READ role WRITE selectNewMemberRole NOTIFY changed)
    Q_PROPERTY(bool isStaff READ isStaff NOTIFY changed)   // only staff have rights that can be chosen
    Q_PROPERTY(bool isCustom READ isCustom NOTIFY changed) // his rights differ from those of his role
    Q_PROPERTY(Sending *sending READ sending CONSTANT) // it ends with the new member's name

public:
    NewMember(const Ui &ui, const ModerationCalls &calls, const QString &actor, const AdminPermissions &may);

    QVariantList roles() const;
    int role() const { return m_role; }
    bool isStaff() const { return m_role > roles::member; }
    bool isCustom() const { return newMemberPermissions() != defaultPermissionMask(m_role); }
    Sending *sending() { return &m_sending; }

    void selectNewMemberRole(int role);
    Q_INVOKABLE void customizeNewMemberPermissions(const QString &name);
    Q_INVOKABLE void useDefault() { selectNewMemberRole(m_role); }
    Q_INVOKABLE void submitAddMember(const QString &name, const QString &userId);

Q_SIGNALS:
    void changed();

private:
    Permissions newMemberPermissions() const { return m_custom.value_or(defaultPermissionMask(m_role)); }
    Task<> submit(QString name, qint64 userId);

    const Ui m_ui;
    const MemberOrders m_orders;
    const QString m_matter;
    const bool m_hasSession;
    const QString m_actor;
    const AdminPermissions m_may;
    int m_role = 0;
    std::optional<Permissions> m_custom;
    Sending m_sending;
    Scope m_flows;
};
