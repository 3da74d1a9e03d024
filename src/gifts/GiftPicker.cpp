/*
 * Runs the gift sheet from its opening to the handover of the payment. openSendGiftSheet() resets
 * the choice and starts show() in m_dialog; load() and send() run beside the open sheet in m_flows
 * and end with it. What the sheet displays is mostly computed at each reading from the catalog,
 * the wallet and GiftSending, so their changes are passed on through the one signal changed().
 * Pressing the button leads through act() and send() to ensureMaySend(), and only after its
 * consent does GiftSending get the order.
 */
#include "GiftPicker.h"

#include "GiftNumbers.h"
#include "base/Enumerations.h"
#include "base/FailureTexts.h"

#include <QLoggingCategory>
#include <QScopeGuard>

Q_LOGGING_CATEGORY(logPicker, "tavu.payments")

GiftPicker::GiftPicker(const GiftNeeds &needs, GiftCatalog &catalog, GiftWallet &wallet, GiftSending &sending,
                       RoomController &room)
    : m_needs(needs), m_catalog(catalog), m_wallet(wallet), m_sending(sending), m_room(room)
{
    connect(&wallet, &GiftWallet::changed, this, &GiftPicker::changed);
    // Whether a person can be given something depends on the wallet through isOn(), so the openers
    // have to hear of its changes.
    connect(&wallet, &GiftWallet::changed, &needs.openers, &Openers::update);
    connect(&sending, &GiftSending::changed, this, &GiftPicker::changed);
    connect(&room, &RoomController::sessionChanged, this, [this] { m_dialog.end(); });

    const auto isGiftable = [this](const QVariantMap &who) {
        return isGiftableParticipant(who["identity"].toString());
    };
    needs.openers.offer(
        "send_gift", {.icon = "card-giftcard", .color = 0xE91E63, .text = "gifts.send", .isOpen = isGiftable},
        [this](const QVariantMap &who) { openSendGiftSheet(who["identity"].toString(), who["name"].toString()); });
}

bool GiftPicker::isOn() const
{
    return m_wallet.areGiftsEnabledInRoom(m_room.roomNumber());
}

bool GiftPicker::isGuest() const
{
    return m_room.session().localUser().isGuestAccount();
}

bool GiftPicker::isGiftableParticipant(const QString &identity) const
{
    RoomSession &session = m_room.session();
    // The room must have gifts switched on, and the receiver must be neither the user himself nor
    // a guest.
    return isOn() && !identity.isEmpty() && identity != session.localUser().localIdentity() &&
           !session.records().isGuest(identity);
}

void GiftPicker::openSendGiftSheet(const QString &identity, const QString &name)
{
    if (m_dialog.isRunning())
        return;
    // A copy is kept, as the receiver may leave the room while the sheet is open. Somebody who
    // isn't found among the participants still gets a sheet, with just his identity and the given
    // name.
    const ParticipantView *present = m_room.session().participants().find(identity);
    m_receiver = present ? *present : ParticipantView{.identity = identity};
    if (!name.isEmpty())
        m_receiver.name = name;
    m_filter = All;
    m_sortMode = PriceAsc;
    m_selectedId = 0;
    m_isChecking = false;
    m_isRechargeUrgent = false;
    m_dialog.run(show());
}

Task<> GiftPicker::show()
{
    // A guard and not a last statement, because m_dialog.end() can stop this coroutine while it
    // waits for the sheet. The flows have to end then, too.
    const auto closed = qScopeGuard([this] { m_flows.end(); });
    m_flows.run(load());
    co_await m_needs.dialogs.showAppDialog("GiftPickerSheet");
}

// Shows the known gifts and balance at once, and updates them when the service has answered.
Task<> GiftPicker::load()
{
    m_isLoading = true;
    Q_EMIT changed();
    co_await m_wallet.refreshGiftCatalogAndWallet();
    m_isLoading = false;
    Q_EMIT changed();
}

QString GiftPicker::receiverAvatar() const
{
    return m_receiver.avatarUrl.isEmpty() ? m_needs.api.addresses().defaultAvatar() : m_receiver.avatarUrl;
}

// Agreed: in French it is the Arabic name.
QString GiftPicker::nameOf(const GiftCatalogItem &gift) const
{
    return m_needs.texts.locale() == "en" && !gift.nameEn.isEmpty() ? gift.nameEn : gift.nameAr;
}

QList<GiftCatalogItem> GiftPicker::recentGifts() const
{
    QList<GiftCatalogItem> gifts;
    const QList<qint64> ids = m_sending.recentGiftIds();
    for (const qint64 id : ids) {
        // Gifts that have left the catalog are skipped, so fewer may be shown than are stored.
        if (const auto gift = m_catalog.findGiftById(id))
            gifts << *gift;
    }
    return gifts;
}

QList<GiftCatalogItem> GiftPicker::sortedGifts() const
{
    QList<GiftCatalogItem> gifts = m_catalog.gifts();
    // For Small the right side is false, so the large gifts are removed; for Large it is true, so
    // the small ones are. Recent doesn't come here, as visibleGifts() takes recentGifts() for it.
    if (m_filter != All)
        gifts.removeIf([this](const GiftCatalogItem &gift) { return gift.isLarge() != (m_filter == Large); });
    const auto comesBefore = [this](const GiftCatalogItem &one, const GiftCatalogItem &other) {
        switch (m_sortMode) {
        case PriceAsc:
            break;
        case PriceDesc:
            return one.price > other.price;
        case NameAsc:
            return nameOf(one) < nameOf(other);
        case SizeSmallFirst:
        case SizeLargeFirst:
            // Gifts of the same size leave the switch and are compared by price. With
            // SizeSmallFirst, a small gift against a large one gives false == false, so the small
            // one comes first.
            if (one.isLarge() != other.isLarge())
                return one.isLarge() == (m_sortMode == SizeLargeFirst);
        }
        return one.price < other.price;
    };
    // Stable, so that gifts which compare equal keep the service's order.
    std::stable_sort(gifts.begin(), gifts.end(), comesBefore);
    return gifts;
}

QVariantList GiftPicker::visibleGifts() const
{
    QVariantList shown;
    if (!isOn())
        return shown;
    const QList<GiftCatalogItem> gifts = m_filter == Recent ? recentGifts() : sortedGifts();
    for (const GiftCatalogItem &gift : gifts)
        shown << QVariant::fromValue(gift);
    return shown;
}

QVariantList GiftPicker::onTheirWay() const
{
    QVariantList ids;
    for (const GiftCatalogItem &gift : m_catalog.gifts()) {
        if (isOnItsWay(gift.id))
            ids << double(gift.id);
    }
    return ids;
}

bool GiftPicker::isOnItsWay(qint64 giftId) const
{
    // An unclear payment doesn't count as on its way, so the button doesn't stay at Wait. act()
    // then explains the unclear payment instead of paying a second time.
    return (m_isChecking && giftId == m_selectedId) ||
           (m_sending.isOnItsWay(giftId, m_receiver.identity) && !m_sending.isUnclear(giftId, m_receiver.identity));
}

QString GiftPicker::notice() const
{
    // The order matters: a switched-off room comes before a failure, and a failure before an empty
    // catalog, so that the notice names the real cause and not its result.
    if (isLoading())
        return {};
    if (!isOn())
        return m_needs.text(m_wallet.unavailableKey(m_room.roomNumber()));
    if (hasFailed())
        return describeLoadError(*m_catalog.failure());
    if (m_catalog.gifts().isEmpty())
        return m_needs.text("gifts.empty_catalog");
    if (!visibleGifts().isEmpty())
        return {};
    return m_needs.text(m_filter == Recent ? "gifts.picker.recent_empty" : "gifts.picker.empty_filter");
}

void GiftPicker::select(double id)
{
    // ensureMaySend() reads selected() again after each wait. Another choice in the meantime would
    // change which gift is checked and sent.
    if (m_isChecking)
        return;
    m_selectedId = qint64(id);
    m_isRechargeUrgent = false;
    Q_EMIT changed();
}

GiftPicker::SendAction GiftPicker::sendAction() const
{
    if (isGuest())
        return SignIn;
    if (isOnItsWay(m_selectedId))
        return Wait;
    return isTooDear() ? Recharge : Send;
}

bool GiftPicker::isTooDear(const GiftCatalogItem &gift) const
{
    // An unknown balance doesn't make a gift too dear, so it doesn't turn the button to Recharge.
    const auto &balance = m_wallet.sendBalance();
    return balance && gift.price > *balance;
}

QString GiftPicker::balance() const
{
    const auto &balance = m_wallet.sendBalance();
    return isOn() && !isGuest() && balance ? formatGroupedNumber(*balance) : QString();
}

QString GiftPicker::rechargeText() const
{
    const auto &balance = m_wallet.sendBalance();
    // With 30 coins and a gift of 100, the short message names 70. With no coins the text appears
    // even before a gift is chosen.
    if (!isOn() || isGuest() || m_isLoading || !balance || (*balance > 0 && !isTooDear()))
        return {};
    const qint64 need = selected().price - *balance;
    return m_needs.text(*balance > 0 ? "gifts.picker.recharge_message_short" : "gifts.picker.recharge_message_zero",
                        amountValues("need", need));
}

void GiftPicker::act()
{
    if (!m_dialog.isRunning() || selectedId() == 0) // while the sheet closes, the button can still be pressed
        return;
    switch (sendAction()) {
    case Wait:
        return;
    case SignIn:
        return signIn();
    case Recharge:
        return openGiftRecharge();
    case Send:
        if (m_sending.isUnclear(m_selectedId, m_receiver.identity))
            m_sending.tellUnclear(m_receiver.name);
        else
            m_flows.run(send());
    }
}

// Ends with the sheet, and then nothing was sent.
Task<> GiftPicker::send()
{
    m_isChecking = true;
    Q_EMIT changed();
    // Acts only when the sheet closes during the check: on the usual way m_isChecking is already
    // false when the guard runs. The user pressed the button, so he must learn that nothing was
    // sent.
    const auto ended = qScopeGuard([this] {
        if (!std::exchange(m_isChecking, false))
            return;
        qCInfo(logPicker, "A gift isn't sent: its sheet was closed while the service was asked for the price");
        m_sending.tellUnsent(m_receiver.name);
    });
    const bool may = co_await ensureMaySend();
    m_isChecking = false;
    Q_EMIT changed();
    if (!may)
        co_return;
    // The order goes out before the sheet is ended, because ending m_dialog ends m_flows, in which
    // this coroutine runs. The payment itself runs in GiftSending and outlives the sheet.
    m_sending.sendGift(m_selectedId, m_receiver.identity, m_receiver.name);
    m_dialog.end();
}

// Asks the service for the balance and the price once more before the user pays. When the price has changed, he is
// asked whether he agrees to the new one.
Task<bool> GiftPicker::ensureMaySend()
{
    // Each turn compares a fresh price with the one last agreed to. If 50 has become 60 and the
    // user accepts, the price is read again: 60 is then sent without a question, while 70 would be
    // asked about anew.
    for (qint64 agreed = selected().price;;) {
        const bool isRead =
            co_await within(m_needs.clock, std::chrono::seconds(30), m_wallet.refreshGiftCatalogAndWallet());
        // Read anew, as the refresh may have replaced the catalog. Id 0 means that the gift is no
        // longer in it.
        const GiftCatalogItem gift = selected();
        if (!isRead || m_catalog.failure() || gift.id == 0) {
            m_needs.refuse("gifts.send_failed");
            co_return false;
        }
        // Checked before the change of price, so that the user isn't asked to agree to a price he
        // can't pay.
        m_isRechargeUrgent = isTooDear(gift);
        if (m_isRechargeUrgent)
            qCInfo(logPicker, "A gift isn't sent: it costs more coins than the user has");
        if (m_isRechargeUrgent || gift.price == agreed)
            co_return !m_isRechargeUrgent;
        const Question question{.title = "gifts.price_changed_title",
                                .text = "gifts.price_changed",
                                .cancel = "common.cancel",
                                .confirm = "gifts.send_anyway",
                                .values = amountValues("price", gift.price),
                                .icon = "card-giftcard"};
        const bool isAgreed = co_await m_needs.ask(question);
        if (!isAgreed)
            co_return false;
        agreed = gift.price;
    }
}

// In his own showcase the user can turn earnings into coins.
void GiftPicker::openGiftRecharge()
{
    m_dialog.end();
    if (m_needs.openers.offers("gift_showcase"))
        m_needs.openers.open("gift_showcase");
    else
        m_needs.links.launchExternalUrl(m_needs.api.addresses().accountPage() + "/profile/wallet.php");
}

void GiftPicker::signIn()
{
    m_needs.openers.open("guest_sign_in", {{"feature", memberName(GuestSignInFeature::SendGift)}});
}
