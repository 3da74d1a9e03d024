/*
 * Offers two doors and brings both into one flow that ends in the showcase dialog. The user's own
 * door takes the id from the saved account, the member's door takes the identity from its values,
 * and showGiftShowcaseSheet then makes the same checks for both. Both flows run in m_panel, which
 * is restarted at each opening.
 */
#include "ShowcaseDoors.h"

#include "base/Identity.h"
#include "ui/MemberSignIn.h"

ShowcaseDoors::ShowcaseDoors(const GiftNeeds &needs, GiftCatalog &catalog, GiftShowcases &showcases,
                             Redemption &redemption, RoomController &room)
    : m_needs(needs), m_showcases(showcases), m_redemption(redemption), m_room(room)
{
    const auto isOn = [&catalog](const QVariantMap &) { return catalog.isEnabled(); };
    // The conditions keep a reference to catalog, which is no member of this class, so it has to
    // outlive the doors.
    const auto hasShowcase = [this, &catalog](const QVariantMap &who) {
        const QString identity = who["identity"].toString();
        return catalog.isEnabled() && userIdFromIdentity(identity) && !m_room.session().records().isGuest(identity);
    };
    needs.openers.offer(
        "gift_showcase",
        {.icon = "photo-library", .color = 0xE91E63, .text = "rooms.bottom.gift_showcase", .isOpen = isOn},
        [this](const QVariantMap &) { m_panel.restart(openOwnGiftShowcase()); });
    needs.openers.offer(
        "member_showcase",
        {.icon = "photo-library", .color = 0xE91E63, .text = "msg.menu.gift_showcase", .isOpen = hasShowcase},
        [this](const QVariantMap &who) {
            const QString identity = who["identity"].toString();
            const qint64 userId = userIdFromIdentity(identity).value_or(0);
            m_panel.restart(showGiftShowcaseSheet({.userId = userId, .identity = identity}));
        });
}

Task<> ShowcaseDoors::openOwnGiftShowcase()
{
    const auto account = co_await m_needs.sessionStore.loadSavedAccount();
    const GiftShowcases::Person self{.userId = account ? account->id : 0};
    co_await showGiftShowcaseSheet(self);
}

Task<> ShowcaseDoors::showGiftShowcaseSheet(GiftShowcases::Person person)
{
    const bool isMember = co_await ensureMember(m_needs, m_needs.sessionStore, GuestSignInFeature::GiftShowcase);
    // One of the two is enough: an identity without a readable id arrives with userId 0 and still
    // gets its showcase.
    if (!isMember || (person.userId < 1 && person.identity.isEmpty()))
        co_return;
    const QString viewerName = m_room.session().localUser().displayName();
    // The dialog takes over the showcase, so nothing here may use it after the move.
    auto showcase = std::make_unique<GiftShowcase>(m_needs, m_showcases, m_redemption, person, viewerName);
    co_await DialogState::show(m_needs, "GiftShowcasePanel", "showcase", std::move(showcase));
}
