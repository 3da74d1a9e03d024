// The control panel's tab of who is in the room now. A root user can ban from it.
#pragma once

#include "admin/PanelNeeds.h"
#include "ui/CardRows.h"

class OnlineUsers : public DashboardSection
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(CardRows *rows READ rows CONSTANT)

public:
    explicit OnlineUsers(const PanelNeeds &needs);

    CardRows *rows() { return &m_users; }

private:
    bool read(const QJsonValue &section) override;
    bool mayBan(const OnlineUser &user) const;
    CardContent card(const OnlineUser &user) const;
    Task<> showOnlineUserActionSheet(OnlineUser user);

    const PanelNeeds m_needs;
    CardList<OnlineUser> m_users;
    Scope m_flows;
};
