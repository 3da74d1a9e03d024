#include "OnlineUsers.h"

#include "admin/PersonCards.h"
#include "base/Json.h"

OnlineUsers::OnlineUsers(const PanelNeeds &needs)
    : DashboardSection(needs.dashboard, "online_users", needs.ui.text("admin.online_error")), m_needs(needs),
      m_users([this](const OnlineUser &user) { return card(user); },
              [this](const OnlineUser &user, const QString &) { m_flows.run(showOnlineUserActionSheet(user)); })
{
    follow();
}

bool OnlineUsers::read(const QJsonValue &section)
{
    if (!isListOrAbsent(section))
        return false;
    m_users.show(jsonList(section, [this](const QJsonObject &user) { return readOnlineUser(m_needs.ui.texts, user); }));
    return true;
}

// Agreed: only a root bans from this list. Others with the right to ban, also a master, do it in the person's own menu.
bool OnlineUsers::mayBan(const OnlineUser &user) const
{
    const bool isReal = user.userId > 0 || isRealCode(user.googleId) || isRealCode(user.ipCode);
    const bool isHimself = isOwnAccount(m_needs.room.session(), user.userId, user.googleId);
    return isReal && !isHimself && m_needs.room.localUser()->localRole() == roles::root && user.role != roles::root &&
           user.role != roles::master;
}

CardContent OnlineUsers::card(const OnlineUser &user) const
{
    CardContent card = personCard(m_needs.ui.texts, user);
    card.addFact("schedule", user.durationText);
    addCodes(card, user);
    const QStringList identities = identitiesOf(m_needs.room.session(), user.userId, user.googleId);
    if (const auto *present = m_needs.room.participants()->find(identities.value(0)))
        card.picture = present->avatarUrl;
    card.isOnline = true;
    card.opens = mayBan(user);
    return card;
}

Task<> OnlineUsers::showOnlineUserActionSheet(OnlineUser user)
{
    const Ui &ui = m_needs.ui;
    const BanTexts texts{.device = ui.text("admin.ban_device"), .ip = ui.text("admin.ban_ip")};
    const CardContent who = card(user);
    const auto kind = co_await chooseBan(ui, who, user, texts);
    if (kind)
        m_needs.actions->banOnlineUser(user, *kind);
}
