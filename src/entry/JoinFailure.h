// Why a join failed, and how the user is told.
#pragma once

#include "base/RemainingTime.h"

#include <QColor>
#include <QtQml/qqmlregistration.h>

struct JoinFailure {
    QString code;    // the service's, such as "room_full"; it alone decides what the user is told
    QString message; // a sentence, shown where the program has none for the code
    QString detail;  // what people have written: why he is banned, or when the room opens again
    QDateTime restrictionEndsAt = {};
};

// What the dialog shows.
struct JoinErrorNotice {
    Q_GADGET
    QML_VALUE_TYPE(joinErrorNotice)
    Q_PROPERTY(QString title MEMBER title)
    Q_PROPERTY(QString subtitle MEMBER subtitle)
    Q_PROPERTY(QString icon MEMBER icon)
    Q_PROPERTY(QColor accentColor MEMBER accentColor)

public:
    QString title;
    QString subtitle;
    QString icon;
    QColor accentColor; // when invalid, the theme's colour is used
};

JoinErrorNotice joinErrorPresentation(const JoinFailure &failure, const Clock &clock, const Translations &texts);
