/*
 * Chooses text keys, an icon and two flags by the kind of the failure; a kind that isn't listed,
 * also an empty one, ends at the general error, the only one here whose isKnown is false.
 */
#include "RoomListError.h"

RoomListError describeLoadErrorKind(const QString &kind)
{
    if (kind == "rate_limited")
        return {"rooms.rate_limited_title", "rooms.rate_limited_hint", "hourglass-top", true, true};
    if (kind == "network_error")
        return {"rooms.cannot_connect_server", "rooms.check_internet_or_vpn", "wifi-off", false, true};
    if (kind == "tls_error")
        return {"rooms.security_cert_issue", "rooms.server_blocked_try_vpn", "gpp-maybe", false, true};
    if (kind == "http_error" || kind == "server_unavailable")
        return {"rooms.server_error", "rooms.connection_failed", "cloud-off", false, true};
    return {"rooms.connection_error", "rooms.connection_failed", "error-outline", false, false};
}
