/*
 * Asks the service for the user's coins and his gift switch, and keeps the most recent answer.
 * Each refresh draws its number before it first waits, and take() compares that number with the
 * one behind the known balance. Prices and room exclusions are read from the catalog, so its
 * changes are passed on as changes of the wallet.
 */
#include "GiftWallet.h"

#include "base/Json.h"
#include "base/Together.h"

GiftWallet::GiftWallet(ServiceApi &api, SecureSessionStore &sessionStore, GiftCatalog &catalog)
    : m_api(api), m_sessionStore(sessionStore), m_catalog(catalog)
{
    connect(&catalog, &GiftCatalog::changed, this, &GiftWallet::changed);
}

bool GiftWallet::areGiftsEnabledInRoom(qint64 roomNumber) const
{
    return areGiftsEnabled() && roomNumber > 0 && !m_catalog.isExcluded(roomNumber);
}

QString GiftWallet::unavailableKey(qint64 roomNumber) const
{
    return areGiftsEnabled() && m_catalog.isExcluded(roomNumber) ? "gifts.room_disabled" : "gifts.system_disabled";
}

qint64 GiftWallet::priceOf(qint64 giftId) const
{
    const auto gift = m_catalog.findGiftById(giftId);
    return gift ? gift->price : 0;
}

Task<> GiftWallet::refreshGiftWallet()
{
    const int asked = nextRequest();
    const auto account = co_await m_sessionStore.loadSavedAccount();
    const QString token = co_await m_sessionStore.readSessionToken();
    // A guest gets 0 without a request. With no account or no token, the known balance stays.
    if (account && account->isGuest())
        take(0, asked);
    if (token.isEmpty() || !account || account->isGuest())
        co_return;
    const AddressPairs who{{"session_token", token}};
    const ApiReply reply = co_await m_api.getJson(withQuery(m_api.addresses().fixedApiUrl("gifts/wallet"), who));
    if (!reply.isSuccess())
        co_return;
    // Only an explicit false switches gifts off; a missing field counts as on.
    const bool isEnabled = reply.json["enabled"] != QJsonValue(false);
    const QJsonValue balance = reply.json["send_balance"];
    const bool isEmpty = balance.isNull() || balance.isUndefined();
    take(isEmpty ? 0 : jsonInteger(balance), asked, isEnabled);
}

Task<> GiftWallet::refreshGiftCatalogAndWallet()
{
    return together(refreshGiftWallet(), m_catalog.fetchGiftCatalog(GiftCatalog::Newest));
}

void GiftWallet::take(std::optional<qint64> balance, int asked, bool isEnabled)
{
    // If the known balance came from request 5, an answer to request 4 is dropped.
    if (asked < m_latest)
        return;
    m_latest = asked;
    if (balance == m_sendBalance && isEnabled == m_isEnabled)
        return;
    m_sendBalance = balance;
    m_isEnabled = isEnabled;
    Q_EMIT changed();
}
