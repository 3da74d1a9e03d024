#include "JoinErrorCodes.h"

#include <QHash>

const QStringList &knownJoinErrorCodes()
{
    static const QStringList codes = {
        "reserved_registered_name",
        "reserved_master_name",
        "name_requires_signin",
        "reserved_name",
        "name_in_use",
        "device_banned",
        "hardware_banned",
        "ip_banned",
        "banned",
        "room_locked",
        "room_inactive",
        "room_expired",
        "room_full",
        "no_google_id",
        "invalid_session",
        "device_changed",
        "rate_limited",
        "update_required",
    };
    return codes;
}

QString roomErrorCode(const QString &joinErrorCode)
{
    static const QHash<QString, QString> codes = {
        {"device_banned", "W1101"},
        {"hardware_banned", "W1101"},
        {"banned", "W1101"},
        {"ip_banned", "W1102"},
        {"room_locked", "W1103"},
        {"room_inactive", "W1104"},
        {"room_expired", "W1104"},
        {"room_full", "W1105"},
        {"reserved_registered_name", "W1106"},
        {"reserved_master_name", "W1106"},
        {"reserved_name", "W1106"},
        {"name_in_use", "W1106"},
        {"invalid_session", "W1107"},
        {"no_google_id", "W1107"},
        {"device_changed", "W1107"},
        {"rate_limited", "W1108"},
        {"update_required", "W1109"},
    };
    return codes.value(joinErrorCode.trimmed().toLower(), "W1002");
}
