// Why a join failed, and how the user is told.
#pragma once

#include "base/RemainingTime.h"

#include <QColor>
#include <QtQml/qqmlregistration.h>

struct JoinFailure {
    QString message; // the whole text, as it came
    QString code;
    QString detail;     // what follows the code on the first line
    QString extraLines; // the service's notes, from the second line on
    QDateTime restrictionEndsAt;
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
    QColor accentColor; // invalid: the theme's
};

// "room_full: The room is full", and the service's notes below it.
JoinFailure parseJoinFailure(const QString &text);

// Without an "error." before it, in lower case.
QString normalizeErrorCode(const QString &code);

// The failure's own code, else the first known one that its text mentions.
QString knownJoinErrorCode(const JoinFailure &failure);

bool isBanText(const QString &text);
bool isBanFailure(const JoinFailure &failure);

JoinErrorNotice joinErrorPresentation(const JoinFailure &failure, const Clock &clock, const Translations &texts);
