/*
 * Starts the entry flow, dropping rather than queueing taps while one runs.
 */
#include "RoomEntry.h"

void RoomEntry::joinRoomFromList(const RoomSummary &room)
{
    if (!m_flows.isRunning())
        m_flows.run(enter(room));
}

Task<> RoomEntry::enter(RoomSummary)
{
    Q_EMIT aboutToConnect();
    co_return;
}
