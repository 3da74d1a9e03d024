// The user's coins, and whether gifts are switched on for him. There is one for the whole run, and every answer that
// brings a balance hands it over here.
#pragma once

#include "gifts/GiftCatalog.h"
#include "services/SecureSessionStore.h"

class GiftWallet : public QObject
{
    Q_OBJECT

public:
    GiftWallet(ServiceApi &api, SecureSessionStore &sessionStore, GiftCatalog &catalog);

    // Empty while the balance is unknown; the user must not be asked to buy coins then. Guests have 0.
    const std::optional<qint64> &sendBalance() const { return m_sendBalance; }

    // Gifts can be switched off everywhere or in single rooms. `unavailableKey` is the key of the text that says so.
    bool areGiftsEnabled() const { return m_isEnabled && m_catalog.isEnabled(); }
    bool areGiftsEnabledInRoom(qint64 roomNumber) const;
    QString unavailableKey(qint64 roomNumber) const;
    qint64 priceOf(qint64 giftId) const; // 0 for an unknown gift

    // These two never throw. When a request fails, the known values stay.
    Task<> refreshGiftWallet();
    Task<> refreshGiftCatalogAndWallet();

    // Answers can overtake each other. Call nextRequest() before each request that brings a balance, and pass its
    // number to take(): a balance from an older request than the known one is dropped.
    int nextRequest() { return ++m_asked; }
    void take(std::optional<qint64> balance, int asked) { take(balance, asked, m_isEnabled); }

    void clear() { take({}, nextRequest()); } // when somebody else signs in, or the user signs out

Q_SIGNALS:
    void changed(); // also emitted when the catalog changes

private:
    void take(std::optional<qint64> balance, int asked, bool isEnabled);

    ServiceApi &m_api;
    SecureSessionStore &m_sessionStore;
    GiftCatalog &m_catalog;
    std::optional<qint64> m_sendBalance;
    bool m_isEnabled = true;
    int m_asked = 0;
    int m_latest = 0; // number of the request that the known balance comes from
};
