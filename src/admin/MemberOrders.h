// The requests with which staff change the room's list of members. The members needn't be in the room; those who are hear
// of the change from the service.
//
// A copy goes on after the user has left the room. Make it for each request, as the room's servers can change.
#pragma once

#include "admin/Outcome.h"
#include "admin/RoomRecords.h"

class MemberOrders
{
public:
    MemberOrders(const Ui &ui, const ModerationCalls &calls)
        : m_ui(ui), m_calls(calls.lasting()), m_records(ui.texts, m_calls)
    {}

    // Agreed: the service is told who did it (`actor`) when rights were chosen, but not when a role was.
    Task<Outcome> update(RoomMember member, int role, Permissions permissions, QString actor = {}) const;
    Task<Outcome> savePermissions(RoomMember member, Permissions before, Permissions wanted, QString actor) const;
    Task<Outcome> enable(RoomMember member, bool isEnabled, qint64 userId) const;
    Task<Outcome> add(QString name, QJsonObject more) const; // `more` is what the service is told beside the name
    Task<Outcome> remove(RoomMember member) const;
    // Without a member it moves the login of the service's own staff.
    Task<Outcome> moveLogin(std::optional<RoomMember> member, qint64 userId) const;

private:
    // Tests whether the list shows the wanted state. Gets null for somebody who isn't on the list.
    using Check = std::function<bool(const RoomMember *)>;
    Task<std::optional<bool>> look(RoomMember member, Check isSo) const;
    Task<Outcome> change(QString action, RoomMember member, QJsonObject more, Check isSo, QString done) const;

    Ui m_ui;
    ModerationCalls m_calls;
    RoomRecords m_records;
};
