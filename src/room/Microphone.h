// The user's microphone in a room. It opens with patience, as the media server may learn late that the user may speak.
// When it is open is decided by the Floor.
#pragma once

#include "room/RoomConnection.h"

class Microphone : public QObject
{
    Q_OBJECT

public:
    Microphone(RoomNeeds &needs, RoomConnection &connection);

    bool isPublished() const; // whether it is open or muted
    bool isOpen() const;
    bool isOpening() const { return m_opening.isRunning(); }
    bool isHeld() const { return m_isHeld; }
    bool hasFailed() const { return m_hasFailed; } // it hasn't opened in spite of many attempts
    qint64 openSeconds() const { return m_openTime.seconds(); }

    void open(); // unless it is published, or about to be
    void close();
    void setMuted(bool muted);
    void forgetFailure() { m_hasFailed = false; }

    // Mutes an open microphone until letGo().
    void hold();
    void letGo();

Q_SIGNALS:
    void changed(); // by an attempt to open it
    void missing(); // the computer has none, as the user has just been told

private:
    Task<> openPatiently();
    Task<> tryToPublish();
    Task<> publish();
    void tell(const QString &key, Notices::Kind kind = Notices::Warning);

    RoomNeeds &m_needs;
    RoomConnection &m_connection;
    bool m_isHeld = false;
    bool m_hasFailed = false;
    Stopwatch m_openTime; // while the connection is there
    Scope m_opening;
};
