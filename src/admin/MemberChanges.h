// What staff can do with the entries of the room's list of members, and what they are asked before.
#pragma once

#include "admin/MemberOrders.h"
#include "admin/PanelActions.h"

class MemberChanges
{
public:
    MemberChanges(const Ui &ui, RoomSession &session, PanelActions &actions)
        : m_ui(ui), m_session(session), m_actions(actions)
    {}

    bool mayAdd() const;
    bool mayGiveRoles(const AdminPermissions &permissions) const;

    // The menu entries for RecordSheet. `permissions` are the user's rights over this member.
    QVariantList entries(const RoomMember &member, const AdminPermissions &permissions, bool canSwitchLogin) const;
    void choose(const RoomMember &member, const QString &entry);

    Task<> addMember(); // for a view's own flow, as the sheet must not open without the view
    // Moves a member's login to another account; without a member, the login of the service's own staff.
    void switchLogin(const std::optional<RoomMember> &member);

private:
    void changeMemberRole(const RoomMember &member, int role);
    void removeMember(const RoomMember &member);
    void setMemberEnabled(const RoomMember &member, bool isEnabled);
    Task<> enableWithoutAccount(RoomMember member);
    Task<> editMemberPermissions(RoomMember member);
    Task<> askAndSwitchLogin(std::optional<RoomMember> member);

    // Returns 0 when the user gave no number.
    Task<qint64> askForUserId(QString title, QString label, QString button, QString missing);
    MemberOrders orders() const { return {m_ui, m_actions.calls()}; }

    const Ui &m_ui;
    RoomSession &m_session;
    PanelActions &m_actions;
    Scope m_flows;
};
