// Notices when the user is on the stage and wants to speak, but isn't heard, and so keeps others from speaking.
// After a while he is asked whether to try again. When he doesn't answer, he leaves the room. While the window
// is hidden, he isn't asked.
#pragma once

#include "room/Floor.h"

class IdleMicrophone : public QObject
{
    Q_OBJECT

public:
    IdleMicrophone(RoomNeeds &needs, RoomConnection &connection, Floor &floor);

    void setSuspended(bool suspended);

Q_SIGNALS:
    void exitWanted(const QString &errorText); // `errorText` is empty when the user himself wants to leave

private:
    void evaluate();
    Task<> watch();

    RoomNeeds &m_needs;
    RoomConnection &m_connection;
    Floor &m_floor;
    bool m_isSuspended = false;
    Scope m_watching; // runs while he isn't heard
};
