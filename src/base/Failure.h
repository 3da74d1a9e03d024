// What went wrong, by kind, so that what the user reads never depends on somebody's wording.
#pragma once

#include <QString>

#include <stdexcept>

struct Failure {
    enum Kind {
        Offline,           // no connection, or no such host
        TimedOut,
        InsecureConnection, // TLS handshake or certificate
        NotPermitted,
        FileNotFound,
        FileTooLarge,
        Camera,
        Sound,
        Recording,
        Server,
        Unavailable, // the network is there, but the service isn't: a proxy answers for it, or nobody does
        NotFound,
        SessionEnded,
        Forbidden,
        RateLimited,
        Refused, // the service answered with an error code of its own
        Unreadable, // an answer that can't be read
        RoomUnreachable,
        RoomDisconnected,
        RoomReconnecting,
        RoomFailed,
        Other,
    };

    Kind kind = Other;
    int status = 0; // of the HTTP reply, 0 without one
    QString code = {}; // the service's own error code, as in a reply's `error`
    QString message = {}; // for the log: holds no token, key or query
};

// What an HTTP status means; `otherwise` for one that isn't known here.
inline Failure::Kind failureKind(int status, Failure::Kind otherwise)
{
    switch (status) {
    case 401:
        return Failure::SessionEnded;
    case 403:
        return Failure::Forbidden;
    case 404:
        return Failure::NotFound;
    case 429:
        return Failure::RateLimited;
    case 502:
    case 503:
        return Failure::Unavailable;
    default:
        return status >= 500 ? Failure::Server : otherwise;
    }
}

class FailureError : public std::runtime_error
{
public:
    explicit FailureError(Failure reason) : std::runtime_error(reason.message.toStdString()), failure(std::move(reason))
    {}

    const Failure failure;
};
