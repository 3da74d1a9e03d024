// What a user can report when the service doesn't let him in.
#pragma once

#include <QString>

// "W1105" and the like, for the service's own codes such as "room_full". "W1002" stands for all codes without a number
// of their own.
QString roomErrorCode(const QString &joinErrorCode);
