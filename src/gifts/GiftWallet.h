// The user's coins, and where he can spend them. One for the whole run; whatever tells a balance tells it here.
#pragma once

#include "gifts/GiftCatalog.h"
#include "services/SecureSessionStore.h"

class GiftWallet : public QObject
{
    Q_OBJECT

public:
    GiftWallet(ServiceApi &api, SecureSessionStore &session, GiftCatalog &catalog);

    qint64 sendBalance() const { return m_sendBalance; } // 0 for guests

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
    void take(qint64 balance, int asked, bool isEnabled = true);
    void setSendBalance(qint64 balance) { take(balance, ask(), m_isEnabled); } // nobody had asked

    void clear() { setSendBalance(0); } // somebody else is signed in, or nobody

Q_SIGNALS:
    void changed(); // also of the catalog

private:
    ServiceApi &m_api;
    SecureSessionStore &m_session;
    GiftCatalog &m_catalog;
    qint64 m_sendBalance = 0;
    bool m_isEnabled = true;
    int m_asked = 0;
    int m_latest = 0; // what is known answers this question
};
