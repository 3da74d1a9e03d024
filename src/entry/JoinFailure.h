// Why a join failed, and how the user is told.
#pragma once

#include "base/RemainingTime.h"

#include <QColor>
#include <QtQml/qqmlregistration.h>

struct JoinFailure {
    QString message; // the whole text, as it came
    QString code;
    QString detail;     // what follows the code on the first line
    QString extraLines; // the rest of the text, with notes of the service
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
    QColor accentColor; // when invalid, the theme's colour is used
};

// Reads a text such as "room_full: The room is full", which may have more lines.
JoinFailure parseJoinFailure(const QString &text);

// Returns the code in lower case and without a leading "error.".
QString normalizeErrorCode(const QString &code);

// Returns the failure's code, or the first known code that its text contains.
QString knownJoinErrorCode(const JoinFailure &failure);

bool isBanText(const QString &text);
bool isBanFailure(const JoinFailure &failure);

JoinErrorNotice joinErrorPresentation(const JoinFailure &failure, const Clock &clock, const Translations &texts);
