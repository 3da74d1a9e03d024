/*
 * Sorts a failure by its kind, once into a code and once into a translated sentence. The two
 * switches group the kinds differently, so a new kind has to be considered in both, or it gets the
 * general answer of each.
 */
#include "ConnectError.h"

QString classifyConnectError(const Failure &failure)
{
    switch (failure.kind) {
    case Failure::TimedOut:
        return "W1011";
    case Failure::RoomUnreachable:
        return "W1012";
    case Failure::Offline:
        return "W1013";
    case Failure::Unavailable: // no server answers at that address, or the service reports that it is down
        // Without a status the code is the same as for Offline; with one, such as 503, it is the
        // general one.
        return failure.status ? "W1015" : "W1013";
    case Failure::SessionEnded:
    case Failure::Forbidden:
        return "W1014";
    default:
        return "W1015";
    }
}

QString describeConnectError(const Translations &texts, const Failure &failure)
{
    switch (failure.kind) {
    case Failure::Offline:
        return texts.text("error.internet_issue");
    case Failure::TimedOut:
        return texts.text("error.connection_timeout");
    case Failure::RoomUnreachable:
        return texts.text("error.network_closed");
    case Failure::InsecureConnection:
        return texts.text("error.secure_connection");
    case Failure::NotFound:
        // With this code the requested address is unknown rather than the room, so the sentence is
        // about the server.
        if (failure.code != "endpoint_not_found")
            return texts.text("error.room_not_found");
        [[fallthrough]];
    case Failure::Server:
    case Failure::Unavailable:
        return texts.text("error.server_unavailable");
    case Failure::SessionEnded:
    case Failure::Forbidden:
        return texts.text("error.unauthorized");
    case Failure::RateLimited:
        return texts.text("rooms.rate_limited_subtitle");
    default:
        return texts.text("error.connection_failed_generic");
    }
}
