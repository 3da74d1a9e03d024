// Requests the tokens that let the user enter rooms. A token can be fetched in advance for the room that he
// will probably enter next.
#pragma once

#include "room/RoomTokenResult.h"
#include "services/ThisDevice.h"

class RoomTokens
{
public:
    enum Option {
        WaitForStableIdentity = 1, // waits for the computer's permanent identifiers, which take a while at the start
        BypassPrefetched = 2,
    };
    Q_DECLARE_FLAGS(Options, Option)

    RoomTokens(Clock &clock, ServiceApi &api, const Translations &texts, ThisDevice &device);

    // Throws FailureError only when the answer has values of unexpected types.
    Task<RoomTokenResult> requestRoomToken(QString displayName, qint64 roomNumber, QString sessionToken,
                                           Options options = {});

    // Fetches a token in advance. It is valid for this room, name and session, and for 90 seconds.
    Task<> prefetchJoinToken(QString displayName, qint64 roomNumber, QString sessionToken);

    // To be called when the user signs in or out, and when he enters or leaves a room.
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
