// The owner's earnings in his own showcase, and what he can turn them into.
#pragma once

#include "gifts/Redemption.h"
#include "ui/PagedRows.h"

class ShowcaseEarnings : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a part of GiftShowcase")
    Q_PROPERTY(Redemption *redemption READ redemption CONSTANT)
    Q_PROPERTY(bool isKnown READ isKnown NOTIFY changed)
    Q_PROPERTY(QString sendBalance READ sendBalance NOTIFY changed)
    Q_PROPERTY(QString balance READ balance NOTIFY changed)
    Q_PROPERTY(QString available READ available NOTIFY changed)
    Q_PROPERTY(QString frozen READ frozen NOTIFY changed) // empty when nothing is pending
    Q_PROPERTY(QVariantList options READ options NOTIFY changed)
    Q_PROPERTY(PagedRows *pending READ pending CONSTANT)         // its rows are LedgerLines
    Q_PROPERTY(PagedRows *redemptions READ redemptions CONSTANT)

public:
    ShowcaseEarnings(const GiftNeeds &needs, GiftShowcases &showcases, Redemption &redemption);

    Redemption *redemption() const { return &m_redemption; }
    bool isKnown() const { return m_redemption.wallet().has_value(); }
    QString sendBalance() const;
    QString balance() const;
    QString available() const;
    QString frozen() const;
    PagedRows *pending() { return &m_pending; }
    PagedRows *redemptions() { return &m_redemptions; }

    // Each {type, title, text, icon, color, isOffered, canRedeem, facts, notice}
    QVariantList options() const;

    // What the user gets for the amount that he has typed: {isValid, fee, net, points, notices}. `fee` is empty for an
    // invalid amount, for which there is nothing to show.
    Q_INVOKABLE QVariantMap sumOf(const QString &type, const QString &amount) const;
    Q_INVOKABLE QString largestAmount() const { return QString::number(wallet().availableEarnings); }
    Q_INVOKABLE void redeem(const QString &type, const QString &amount) const;
    Q_INVOKABLE void openAccountPortal() const;

Q_SIGNALS:
    void changed();

private:
    ShowcaseWallet wallet() const { return m_redemption.wallet().value_or(ShowcaseWallet()); }
    QString text(const QString &key, const QVariantMap &values = {}) const
    {
        return m_needs.text("gifts.showcase." + key, values);
    }
    QVariantMap optionMap(const RedemptionOption &option, qint64 available) const;
    QStringList facts(const RedemptionOption &option, qint64 available) const;
    Task<PagedRows::Page> fetchPage(QString category, int number);

    const GiftNeeds m_needs;
    GiftShowcases &m_showcases;
    Redemption &m_redemption;
    PagedRows m_pending{[this](int number) { return fetchPage("pending_redeem", number); }};
    PagedRows m_redemptions{[this](int number) { return fetchPage("redemption", number); }};
};
