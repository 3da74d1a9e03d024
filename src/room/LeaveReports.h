// What the service is told of a stay when it is over. This outlives the stay, so it carries all values itself.
#pragma once

#include "room/RoomJoin.h"
#include "services/ServiceApi.h"

struct RoomLeave {
    RoomJoin join;
    QString roomToken; // the newest
    QString entryToken; // the one that opened the connection: the service knows this stay by it
    qint64 talkSeconds = 0;
    qint64 roomSeconds = 0;
    qint64 cameraSeconds = 0;

    // The room's own servers, which its token named
    QString floorRelease = {}; // empty when he has no place on the stage or in its queue
    QString exitReport = {};
    QString timeReport = {};
};

class LeaveReports
{
public:
    LeaveReports(Clock &clock, ServiceApi &api) : m_clock(clock), m_api(api) {}

    // Done when all are sent or given up. `patience` for what others in the room wait for: the free stage, and that
    // the user is gone.
    Task<> send(RoomLeave leave, Clock::Duration patience);

private:
    Task<> releaseFloorSlot(RoomLeave leave);
    Task<> reportRoomExit(RoomLeave leave);
    Task<> updateRegisteredNameStats(RoomLeave leave, QString action, qint64 value);
    Task<> reportUserStats(RoomLeave leave);

    Clock &m_clock;
    ServiceApi &m_api;
};

// The `jti` of a room token, else its `token_id`; empty for any other text.
QString tokenIdFromRoomToken(const QString &token);
