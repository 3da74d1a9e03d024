// Asks the service for the token that opens a room. One may be fetched ahead, for the room that is likely next.
#pragma once

#include "room/RoomTokenResult.h"

class RoomTokens
{
public:
    // By what the service knows this computer again.
    struct Device {
        QString deviceId;
        QString persistentId;
        QString appUuid;
    };
    // With patience until the identifiers are the lasting ones, or as they are now.
    using ReadDevice = std::function<Task<Device>(bool waitForStableIdentity)>;

    enum Option {
        WaitForStableIdentity = 1,
        BypassPrefetched = 2,
    };
    Q_DECLARE_FLAGS(Options, Option)

    RoomTokens(Clock &clock, ServiceApi &api, const Translations &texts, ReadDevice readDevice);

    // Throws FailureError only for an answer with values of unexpected types.
    Task<RoomTokenResult> requestRoomToken(QString displayName, qint64 roomNumber, QString sessionToken,
                                           Options options = {});

    // A token fetched ahead holds for this room, name and session, and for 90 seconds.
    Task<> prefetchJoinToken(QString displayName, qint64 roomNumber, QString sessionToken);

    // With every sign-in and sign-out, when a room was entered and when it is left.
    void forgetPrefetched() { m_prefetched.reset(); }

private:
    struct Prefetched {
        RoomTokenResult result;
        QString displayName;
        qint64 roomNumber;
        QString sessionToken;
        Clock::Duration at;
    };

    Clock &m_clock;
    ServiceApi &m_api;
    const Translations &m_texts;
    ReadDevice m_readDevice;
    std::optional<Prefetched> m_prefetched;
};
