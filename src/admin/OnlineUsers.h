// The control panel's tab that lists the people in the room. A root user can ban them from here.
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
