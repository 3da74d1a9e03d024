// The user's coins, and where he can spend them. One for the whole run; whatever tells a balance tells it here.
#pragma once

#include "gifts/GiftCatalog.h"
#include "services/SecureSessionStore.h"

class GiftWallet : public QObject
{
    Q_OBJECT

public:
    GiftWallet(ServiceApi &api, SecureSessionStore &session, GiftCatalog &catalog);

    // Nothing while nobody knows it, which is no reason to ask the user for money. 0 for guests.
    const std::optional<qint64> &sendBalance() const { return m_sendBalance; }

    // Gifts can be switched off for all, or in some rooms. The key is that of the sentence that says so.
    bool areGiftsEnabled() const { return m_isEnabled && m_catalog.isEnabled(); }
    bool areGiftsEnabledInRoom(qint64 roomNumber) const;
    QString unavailableKey(qint64 roomNumber) const;

    // Neither throws. What can't be had stays as it was.
    Task<> refreshGiftWallet();
    Task<> refreshGiftCatalogAndWallet();

    // A balance is as new as the question that it answers; one that is older than what is known is dropped. So whoever
    // asks the service for something that brings a balance says when.
    int ask() { return ++m_asked; }
    void take(std::optional<qint64> balance, int asked) { take(balance, asked, m_isEnabled); }

    void clear() { take({}, ask()); } // somebody else is signed in, or nobody

Q_SIGNALS:
    void changed(); // also of the catalog

private:
    void take(std::optional<qint64> balance, int asked, bool isEnabled);

    ServiceApi &m_api;
    SecureSessionStore &m_session;
    GiftCatalog &m_catalog;
    std::optional<qint64> m_sendBalance;
    bool m_isEnabled = true;
    int m_asked = 0;
    int m_latest = 0; // what is known answers this question
};
