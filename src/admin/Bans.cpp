/*
 * Shows the bans in two lists of cards, one for devices and one for IP addresses. When the
 * dashboard's records arrive, read() sorts the "bans" part into the lists, which build their cards
 * through card(). A timer has the cards built again, because the time left is worked out only
 * then. Lifting a ban goes through PanelActions.
 */
#include "Bans.h"

#include "base/Json.h"
#include "base/RemainingTime.h"
#include "ui/Theme.h"

Bans::Bans(const PanelNeeds &needs)
    : DashboardSection(needs.dashboard, "bans", needs.ui.text("admin.bans_error")), m_needs(needs),
      m_devices([this](const BanRecord &ban) { return card(ban); },
                [this](const BanRecord &ban, const QString &) { m_needs.actions->unban(ban); }),
      m_addresses([this](const BanRecord &ban) { return card(ban); },
                  [this](const BanRecord &ban, const QString &) { m_needs.actions->unban(ban); })
{
    // Called in the constructor's body, when both lists that read() fills already exist.
    follow();
    // The text can lag by up to one step of 15 seconds: a ban that ends 5 seconds after one look
    // is shown as expired at the next, 10 seconds later.
    m_timer = needs.ui.clock.every(timeStep, [this] {
        m_devices.showAnew();
        m_addresses.showAnew();
    });
}

bool Bans::read(const QJsonValue &section)
{
    const auto devices = readBanRecords(m_needs.ui.texts, section, BanKind::Device);
    const auto addresses = readBanRecords(m_needs.ui.texts, section, BanKind::Ip);
    // Both kinds are read before either is shown, so when one can't be read, neither list changes.
    if (!devices || !addresses)
        return false;
    m_devices.show(*devices);
    m_addresses.show(*addresses);
    return true;
}

QVariantList Bans::pages()
{
    const auto page = [this](CardRows &rows, const QString &text, const char *icon, const char *emptyKey) {
        // The title carries the count, such as "IP (3)". `rows` is a pointer to a list that this
        // tab owns, so it is valid only as long as the tab.
        return QVariantMap{{"text", text + QString(" (%1)").arg(rows.count())},
                           {"icon", icon},
                           {"emptyText", m_needs.ui.text(emptyKey)},
                           {"rows", QVariant::fromValue(&rows)}};
    };
    return {page(m_devices, m_needs.ui.text("admin.bans_devices_tab"), "phonelink-erase", "admin.no_banned_devices"),
            page(m_addresses, "IP", "wifi-off", "admin.no_banned_ips")};
}

CardContent Bans::card(const BanRecord &ban) const
{
    const Ui &ui = m_needs.ui;
    const bool isIp = ban.kind == BanKind::Ip;
    CardContent card{.icon = isIp ? "wifi-off" : "phonelink-erase",
                     .accent = isIp ? Theme::dangerColor() : Theme::warningColor(),
                     .name = ban.name.isEmpty() ? ui.text("admin.deleted_user") : ban.name};
    if (isRealCode(ban.code)) // first, as it is his and not that of who has banned him
        card.addCode(isIp ? "lan" : "fingerprint", (isIp ? "IP: " : "ID: ") + ban.code, isIp ? 0xFF9800 : 0x9C27B0);
    card.addFact("schedule", ban.createdAt);
    card.addFact("public", ban.country.isEmpty() ? ui.text("common.unknown") : ban.country);
    card.addFact("timer", banExpiryText(ban));
    if (!ban.bannedBy.isEmpty())
        card.addFact("person", ui.text("admin.muted_by", {{"name", ban.bannedBy}}));
    // The card's only entry, which is why the handlers in the constructor call unban() without
    // looking at their second argument.
    card.addEntry("unban", "lock-open", ui.text("admin.unban_tooltip"), Theme::dangerColor());
    return card;
}

QString Bans::banExpiryText(const BanRecord &ban) const
{
    // A ban without a valid end is permanent. This has to be settled first, as the time left can
    // be worked out only from a real end.
    if (!ban.expiresAt.isValid())
        return m_needs.ui.text("restriction.permanent");
    const QString remaining = restrictionRemainingText(m_needs.ui.clock, m_needs.ui.texts, ban.expiresAt);
    // An empty text means that no time is left. The ban stays in the list, marked as expired,
    // until newer records arrive without it.
    return remaining.isEmpty() ? m_needs.ui.text("restriction.expired") : remaining;
}
