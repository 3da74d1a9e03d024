// Tells the user why the list of rooms couldn't be loaded.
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
    QString titleKey; // keys of texts
    QString hintKey;
    QString icon;
    bool isRateLimited = false; // the user has to wait before he tries again
    bool isKnown = false; // Agreed: an unknown error is shown in place of the rooms, even when some are known

    bool operator==(const RoomListError &) const = default;
};

RoomListError describeLoadErrorKind(const QString &kind);
