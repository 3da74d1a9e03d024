// The rules of the room's list of members: what its staff may do with somebody on it, and how that goes. Also with who isn't
// here: whoever is hears of it from the service.
#pragma once

#include "admin/PanelActions.h"

class MemberChanges
{
public:
    MemberChanges(const Ui &ui, RoomSession &session, PanelActions &actions) : m_ui(ui), m_session(session), m_actions(actions), m_records(ui.texts, actions.calls()) {}

    bool mayAdd() const;
    bool mayGiveRoles(const AdminPermissions &permissions) const;

    // As RecordSheet shows them. `permissions` are those over him.
    QVariantList entries(const RoomMember &member, const AdminPermissions &permissions, bool canSwitchLogin) const;
    void choose(const RoomMember &member, const QString &entry);

    void addMember();
    void switchLogin(const std::optional<RoomMember> &member); // his, or else that of the service's staff

private:
    void changeMemberRole(const RoomMember &member, int role);
    void removeMember(const RoomMember &member);
    void setMemberEnabled(const RoomMember &member, bool isEnabled);
    Task<> enableWithoutAccount(RoomMember member);
    Task<> editMemberPermissions(RoomMember member);
    Task<> openAddMemberSheet();
    Task<> askAndSwitchLogin(std::optional<RoomMember> member);

    Task<qint64> askForUserId(QString title, QString label, QString button, QString missing); // 0: there is none
    Task<Outcome> update(RoomMember member, int role, Permissions permissions, bool isSigned);
    Task<Outcome> savePermissions(RoomMember member, Permissions before, Permissions wanted);
    Task<Outcome> enable(RoomMember member, bool isEnabled, qint64 userId);
    Task<Outcome> moveLogin(std::optional<RoomMember> member, qint64 userId);

    // Whether the list shows somebody so. Who isn't on it is nobody.
    using Check = std::function<bool(const RoomMember *)>;
    Task<std::optional<bool>> look(RoomMember member, Check isSo) const;
    Task<Outcome> change(QString action, RoomMember member, QJsonObject more, Check isSo, QString done);

    const Ui &m_ui;
    RoomSession &m_session;
    PanelActions &m_actions;
    const RoomRecords m_records;
    Scope m_flows;
};
