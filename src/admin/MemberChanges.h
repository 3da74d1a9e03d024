// The rules of the room's list of members: what its staff may do with somebody on it, and how that goes. Also with who isn't
// here: whoever is hears of it from the service.
#pragma once

#include "admin/PanelActions.h"

class MemberChanges
{
public:
    MemberChanges(const Ui &ui, RoomSession &session, PanelActions &actions) : m_ui(ui), m_session(session), m_actions(actions) {}

    bool mayAdd() const;
    bool mayGiveRoles(const AdminPermissions &permissions) const;

    // As RecordSheet shows them. `permissions` are those over him.
    QVariantList entries(const RoomMember &member, const AdminPermissions &permissions, bool canSwitchLogin) const;
    void choose(const RoomMember &member, const QString &entry);

    void addMember();
    void switchLogin(const QString &name); // of a member; without a name that of the service's staff

private:
    void changeMemberRole(const RoomMember &member, int role);
    void removeMember(const RoomMember &member);
    void setMemberEnabled(const RoomMember &member, bool isEnabled);
    Task<> enableWithoutAccount(RoomMember member);
    Task<> editMemberPermissions(RoomMember member);
    Task<> openAddMemberSheet();
    Task<> askAndSwitchLogin(QString name);

    Task<qint64> askForUserId(QString title, QString label, QString button, QString missing); // 0: there is none
    Task<Outcome> update(RoomMember member, int role, Permissions permissions, bool isSigned);
    Task<Outcome> enable(RoomMember member, bool isEnabled, qint64 userId);
    Outcome outcome(const ApiReply &reply, const QString &done, const RoomMember &member) const;

    const Ui &m_ui;
    RoomSession &m_session;
    PanelActions &m_actions;
    Scope m_flows;
};
