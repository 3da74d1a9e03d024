// Asks the service for the token that opens a room. One may be fetched ahead, for the room that is likely next.
#pragma once

#include "room/RoomTokenResult.h"
#include "services/ThisDevice.h"

class RoomTokens
{
public:
    enum Option {
        WaitForStableIdentity = 1, // has patience until the computer's identifiers are the lasting ones
        BypassPrefetched = 2,
    };
    Q_DECLARE_FLAGS(Options, Option)

    RoomTokens(Clock &clock, ServiceApi &api, const Translations &texts, ThisDevice &device);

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
    ThisDevice &m_device;
    std::optional<Prefetched> m_prefetched;
};
