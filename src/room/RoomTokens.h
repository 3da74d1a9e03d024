// Requests the tokens that let the user enter rooms. A token can be fetched in advance for the room that he
// will probably enter next.
#pragma once

#include "room/RoomTokenResult.h"
#include "services/ThisDevice.h"

#include <QSet>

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

    // Fetches a token in advance. It is valid for this room, name and session, and for 90 seconds. There is none for a
    // room that the user was put out of: the service may learn a moment later that he is banned.
    Task<> prefetchJoinToken(QString displayName, qint64 roomNumber, QString sessionToken);

    // To be called when the user signs in or out, and when he enters or leaves a room.
    void forgetPrefetched();
    void putOutOf(qint64 roomNumber) { m_putOutOf.insert(roomNumber); } // until he has entered it again

private:
    struct Prefetched {
        RoomTokenResult result;
        QString displayName;
        qint64 roomNumber;
        QString sessionToken;
    };

    Clock &m_clock;
    ServiceApi &m_api;
    const Translations &m_texts;
    ThisDevice &m_device;
    std::optional<Prefetched> m_prefetched;
    Eventual<> m_isForgotten; // what is being fetched in advance isn't wanted any more
    QSet<qint64> m_putOutOf;
};
