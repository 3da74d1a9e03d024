// What staff can do with the entries of the room's list of members, and the requests for it. The members needn't be in
// the room; those who are hear of the change from the service.
#pragma once

#include "admin/PanelActions.h"

class MemberChanges
{
public:
    MemberChanges(const Ui &ui, RoomSession &session, PanelActions &actions)
        : m_ui(ui), m_session(session), m_actions(actions), m_records(ui.texts, actions.calls())
    {}

    bool mayAdd() const;
    bool mayGiveRoles(const AdminPermissions &permissions) const;

    // The menu entries for RecordSheet. `permissions` are the user's rights over this member.
    QVariantList entries(const RoomMember &member, const AdminPermissions &permissions, bool canSwitchLogin) const;
    void choose(const RoomMember &member, const QString &entry);

    void addMember();
    // Moves a member's login to another account; without a member, the login of the service's own staff.
    void switchLogin(const std::optional<RoomMember> &member);

private:
    void changeMemberRole(const RoomMember &member, int role);
    void removeMember(const RoomMember &member);
    void setMemberEnabled(const RoomMember &member, bool isEnabled);
    Task<> enableWithoutAccount(RoomMember member);
    Task<> editMemberPermissions(RoomMember member);
    Task<> openAddMemberSheet();
    Task<> askAndSwitchLogin(std::optional<RoomMember> member);

    // Returns 0 when the user gave no number.
    Task<qint64> askForUserId(QString title, QString label, QString button, QString missing);
    // Agreed: the service is told who did it (`actor`) when rights were chosen, but not when a role was.
    Task<Outcome> update(RoomMember member, int role, Permissions permissions, QString actor = {});
    Task<Outcome> savePermissions(RoomMember member, Permissions before, Permissions wanted);
    Task<Outcome> enable(RoomMember member, bool isEnabled, qint64 userId);
    Task<Outcome> moveLogin(std::optional<RoomMember> member, qint64 userId);

    // Tests whether the list shows the wanted state. Gets null for somebody who isn't on the list.
    using Check = std::function<bool(const RoomMember *)>;
    Task<std::optional<bool>> look(RoomMember member, Check isSo) const;
    Task<Outcome> change(QString action, RoomMember member, QJsonObject more, Check isSo, QString done);

    const Ui &m_ui;
    RoomSession &m_session;
    PanelActions &m_actions;
    const RoomRecords m_records;
    Scope m_flows;
    Scope m_adding; // apart, as opening the sheet anew must not give up a change that is under way
};
