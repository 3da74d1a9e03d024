#include "JoinErrorCodes.h"

#include <QHash>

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
