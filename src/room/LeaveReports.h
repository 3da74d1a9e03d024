// Reports the end of a stay to the service. It runs longer than the room's session, so RoomLeave holds copies of
// everything that it needs.
#pragma once

#include "room/RoomJoin.h"
#include "services/ServiceApi.h"

struct RoomLeave {
    RoomJoin join;
    QString roomToken; // the latest one
    QString entryToken; // the one that opened the connection; the service identifies the stay by it
    qint64 talkSeconds = 0;
    qint64 roomSeconds = 0;
    qint64 cameraSeconds = 0;

    // Addresses on the room's own servers, which its token has named
    QString floorRelease = {}; // empty when he has no place on the stage or in its queue
    QString exitReport = {};
    QString timeReport = {};
};

class LeaveReports
{
public:
    LeaveReports(Clock &clock, ServiceApi &api) : m_clock(clock), m_api(api) { m_allSent.set(); }

    // Ends when all reports were sent or given up. `patience` is how long to try for those that concern others in the
    // room: that the stage is free, and that the user has left.
    Task<> send(RoomLeave leave, Clock::Duration patience);
    // Set when that holds for all that were begun so far, also for those of earlier stays.
    Eventual<> allSent() const { return m_allSent; }

private:
    Task<> releaseFloorSlot(RoomLeave leave);
    Task<> reportRoomExit(RoomLeave leave);
    Task<> updateRegisteredNameStats(RoomLeave leave, QString action, qint64 value);
    Task<> reportUserStats(RoomLeave leave);

    Clock &m_clock;
    ServiceApi &m_api;
    Eventual<> m_allSent;
};

// The `jti` of a room token, else its `token_id`; empty for any other text.
QString tokenIdFromRoomToken(const QString &token);
