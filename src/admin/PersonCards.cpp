/*
 * Builds the card of a person and asks how to ban him. The codes are added apart from the rest, so
 * each caller decides whether his card shows them.
 */
#include "PersonCards.h"

#include "admin/RoleTexts.h"
#include "ui/Theme.h"

CardContent personCard(const Translations &texts, const OnlineUser &user)
{
    const QColor color = Theme::roleColor(user.role);
    // The badge starts at a lower role than the coloured name: a plain member has a badge, but his
    // name keeps an invalid QColor, meaning none of its own.
    CardContent card{.name = user.displayName, .nameColor = user.role > roles::member ? color : QColor()};
    if (user.role > roles::visitor)
        card.addBadge(roleLabel(texts, user.role), color);
    card.addFact("public", user.country);
    return card;
}

void addCodes(CardContent &card, const OnlineUser &user)
{
    if (isRealCode(user.ipCode))
        card.addCode("lan", "IP: " + user.ipCode, 0xFF9800);
    if (isRealCode(user.googleId))
        card.addCode("fingerprint", "ID: " + user.googleId, 0x9C27B0);
}

// The card, the user and the texts are taken by value, because they must outlive the wait for the
// answer.
Task<std::optional<BanKind>> chooseBan(const Ui &ui, CardContent who, OnlineUser user, BanTexts texts)
{
    const auto entry = [](const char *id, const char *icon, const QString &text, const QString &hint,
                          const QColor &color) {
        return QVariantMap{{"id", id}, {"icon", icon}, {"text", text}, {"hint", hint}, {"iconColor", color}};
    };
    QVariantList entries;
    if (user.userId > 0 || isRealCode(user.googleId))
        entries << entry("device", "phonelink-erase", texts.device, texts.deviceHint, Theme::warningColor());
    if (isRealCode(user.ipCode))
        entries << entry("ip", "wifi-off", texts.ip, texts.ipHint, Theme::dangerColor());
    who.opens = false;
    const QVariantMap values{{"card", QVariant::fromValue(who)}, {"entries", entries}};
    const auto chosen = co_await ui.dialogs.showAppDialog("RecordSheet", values);
    // Everything but "ip" counts as a device ban, so a further entry would need its own case here.
    co_return !chosen ? std::nullopt : std::optional(*chosen == "ip" ? BanKind::Ip : BanKind::Device);
}
