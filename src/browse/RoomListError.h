// Why the rooms list could not be loaded, as its panels tell it.
#pragma once

#include <QObject>
#include <QtQml/qqmlregistration.h>

struct RoomListError {
    Q_GADGET
    QML_VALUE_TYPE(roomListError)
    Q_PROPERTY(QString titleKey MEMBER titleKey)
    Q_PROPERTY(QString hintKey MEMBER hintKey)
    Q_PROPERTY(QString icon MEMBER icon)
    Q_PROPERTY(bool isRateLimited MEMBER isRateLimited)

public:
    QString titleKey; // texts by key
    QString hintKey;
    QString icon;
    bool isRateLimited = false; // another try has to wait
    bool isKnown = false;       // else the error is shown in place of the rooms, even if some are known

    bool operator==(const RoomListError &) const = default;
};

RoomListError describeLoadErrorKind(const QString &kind);
