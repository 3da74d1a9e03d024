// The sheet in which the user chooses a gift for somebody. It opens through the door "send_gift" {identity, name}, and
// closes when the user leaves the room. Until then nothing is paid: GiftSending pays once the sheet has closed by itself.
#pragma once

#include "gifts/GiftSending.h"

class GiftPicker : public QObject, public AppWide<GiftPicker>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

    // The receiver
    Q_PROPERTY(QString receiverName READ receiverName NOTIFY changed)
    Q_PROPERTY(QString receiverAvatar READ receiverAvatar NOTIFY changed)
    Q_PROPERTY(QString receiverAccountType READ receiverAccountType NOTIFY changed)

    // The list of gifts
    Q_PROPERTY(Filter filter MEMBER m_filter NOTIFY changed)
    Q_PROPERTY(SortMode sortMode MEMBER m_sortMode NOTIFY changed)
    Q_PROPERTY(bool hasRecent READ hasRecent NOTIFY changed)
    Q_PROPERTY(QVariantList gifts READ visibleGifts NOTIFY changed)
    // The ids of gifts that are being sent to this receiver
    Q_PROPERTY(QVariantList onTheirWay READ onTheirWay NOTIFY changed)
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(QString notice READ notice NOTIFY changed) // shown in place of the gifts when there are none
    Q_PROPERTY(bool hasFailed READ hasFailed NOTIFY changed)

    // The chosen gift and the button that sends it
    Q_PROPERTY(double selectedId READ selectedId WRITE select NOTIFY changed) // 0 when none is chosen
    Q_PROPERTY(GiftCatalogItem selected READ selected NOTIFY changed)
    Q_PROPERTY(SendAction sendAction READ sendAction NOTIFY changed)
    // Empty when the user can't send gifts, and while it is unknown
    Q_PROPERTY(QString balance READ balance NOTIFY changed)
    Q_PROPERTY(QString rechargeText READ rechargeText NOTIFY changed) // empty while he has enough coins
    Q_PROPERTY(bool isRechargeUrgent READ isRechargeUrgent NOTIFY changed)
    Q_PROPERTY(bool asksToSignIn READ asksToSignIn NOTIFY changed)

public:
    enum Filter { All, Recent, Small, Large };
    Q_ENUM(Filter)
    enum SortMode { PriceAsc, PriceDesc, NameAsc, SizeSmallFirst, SizeLargeFirst };
    Q_ENUM(SortMode)
    enum SendAction { Send, Wait, SignIn, Recharge };
    Q_ENUM(SendAction)

    GiftPicker(const GiftNeeds &needs, GiftCatalog &catalog, GiftWallet &wallet, GiftSending &sending,
               RoomController &room);

    // Whether the user can give this person something in this room now.
    bool isGiftableParticipant(const QString &identity) const;
    void openSendGiftSheet(const QString &identity, const QString &name);

    const QString &receiverName() const { return m_receiver.name; }
    QString receiverAvatar() const;
    const QString &receiverAccountType() const { return m_receiver.accountType; }

    bool hasRecent() const { return !recentGifts().isEmpty(); }
    QVariantList visibleGifts() const;
    QVariantList onTheirWay() const;
    bool isLoading() const { return m_isLoading && m_catalog.gifts().isEmpty(); }
    QString notice() const;
    bool hasFailed() const { return m_catalog.gifts().isEmpty() && m_catalog.failure(); }
    // Agreed: gifts have Arabic names in French, too.
    Q_INVOKABLE QString nameOf(const GiftCatalogItem &gift) const;

    void select(double id);
    qint64 selectedId() const { return selected().id; }
    GiftCatalogItem selected() const { return m_catalog.findGiftById(m_selectedId).value_or(GiftCatalogItem()); }
    SendAction sendAction() const;
    QString balance() const;
    QString rechargeText() const;
    bool isRechargeUrgent() const { return m_isRechargeUrgent; }
    bool asksToSignIn() const { return isOn() && isGuest(); }

    Q_INVOKABLE void act(); // does what `sendAction` says
    Q_INVOKABLE void openGiftRecharge();
    Q_INVOKABLE void signIn();

Q_SIGNALS:
    void changed();

private:
    Task<> show();
    Task<> load();
    Task<> send();
    Task<bool> ensureMaySend();
    bool isOn() const;
    bool isGuest() const;
    bool isTooDear() const { return isTooDear(selected()); }
    bool isTooDear(const GiftCatalogItem &gift) const;
    bool isOnItsWay(qint64 giftId) const;
    QList<GiftCatalogItem> recentGifts() const;
    QList<GiftCatalogItem> sortedGifts() const;

    const GiftNeeds m_needs;
    GiftCatalog &m_catalog;
    GiftWallet &m_wallet;
    GiftSending &m_sending;
    RoomController &m_room;

    ParticipantView m_receiver;
    Filter m_filter = All;
    SortMode m_sortMode = PriceAsc;
    qint64 m_selectedId = 0;
    bool m_isLoading = false;
    bool m_isChecking = false; // the service is asked for balance and price before the payment
    bool m_isRechargeUrgent = false;
    Scope m_flows; // end when the sheet closes
    Scope m_dialog; // the open sheet; ending it ends `m_flows`, too
};
