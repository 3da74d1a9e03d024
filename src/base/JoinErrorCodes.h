// The codes by which the service refuses a join, and those by which a user can report it.
#pragma once

#include <QStringList>

const QStringList &knownJoinErrorCodes();

// What the user can report: "W1105" and the like. "W1002" stands for all codes without a number of their own.
QString roomErrorCode(const QString &joinErrorCode);
