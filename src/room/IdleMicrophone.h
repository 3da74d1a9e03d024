// Watches over a user who is on the stage, wants to speak, and isn't heard: he keeps the others from
// speaking. After a while he is asked whether to try again. Who doesn't answer leaves the room. But a hidden
// window asks nothing.
#pragma once

#include "room/Floor.h"

class IdleMicrophone : public QObject
{
    Q_OBJECT

public:
    IdleMicrophone(RoomNeeds &needs, RoomConnection &connection, Floor &floor);

    void setSuspended(bool suspended);

Q_SIGNALS:
    void exitWanted(const QString &errorText); // empty when the user himself wants to leave

private:
    void evaluate();
    Task<> watch();

    RoomNeeds &m_needs;
    RoomConnection &m_connection;
    Floor &m_floor;
    bool m_isSuspended = false;
    Scope m_watching; // while he isn't heard
};
