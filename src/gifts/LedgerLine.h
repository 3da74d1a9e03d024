// One row in the logs of the user's coins: a gift, earnings that are still pending, or something that he redeemed.
#pragma once

#include "base/Translations.h"
#include "services/Showcase.h"

#include <QColor>

struct LedgerLine {
    Q_GADGET
    Q_PROPERTY(bool isGift MEMBER isGift)
    Q_PROPERTY(bool isLarge MEMBER isLarge)
    Q_PROPERTY(bool isReceived MEMBER isReceived)
    Q_PROPERTY(QString thumbnail MEMBER thumbnail)
    Q_PROPERTY(QString icon MEMBER icon)
    Q_PROPERTY(QColor accent MEMBER accent)
    Q_PROPERTY(QString title MEMBER title)
    Q_PROPERTY(QString details MEMBER details)
    Q_PROPERTY(QString date MEMBER date)
    Q_PROPERTY(QString time MEMBER time)
    Q_PROPERTY(QString notice MEMBER notice)
    Q_PROPERTY(QString amount MEMBER amount)
    Q_PROPERTY(QColor amountColor MEMBER amountColor)
    Q_PROPERTY(QString unit MEMBER unit)

public:
    bool isGift = false;
    bool isLarge = false;
    bool isReceived = false;
    QString thumbnail = {}; // an address; empty when the row shows `icon`
    QString icon = {};
    QColor accent = {};
    QString title = {};
    QString details = {};
    QString date = {};
    QString time = {};
    QString notice = {}; // tells when pending earnings become available
    QString amount = {};
    QColor amountColor = {};
    QString unit = {};
};

LedgerLine giftLogLine(const Translations &texts, const LedgerEntry &entry);
LedgerLine pendingLine(const Translations &texts, const LedgerEntry &entry);
LedgerLine redemptionLine(const Translations &texts, const LedgerEntry &entry);

inline bool isRedemption(const LedgerEntry &entry)
{
    return entry.type == "redeem_gift" || entry.type == "redeem_app";
}

// Reads a time of the service, which is in UTC when it names no zone. The result is in local time, and
// invalid for an unreadable text.
QDateTime parseLedgerTime(const QString &text);
