// The stage: who speaks, who waits for the microphone, and how long one may speak.
//
// The service keeps it. It is asked every two seconds, one question at a time, and tells of changes by itself. Every
// state comes through applyFloorState(), whoever asked for it: that is the place where a user who was given the
// stage, or has lost it, is to be noticed.
#pragma once

#include "room/FloorState.h"
#include "room/RoomConnection.h"
#include "room/RoomMessages.h"

class Floor : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(QStringList speakers READ speakers NOTIFY changed)
    Q_PROPERTY(QStringList micQueue READ micQueue NOTIFY changed)
    Q_PROPERTY(int maxTalkers READ maxTalkers NOTIFY changed)

public:
    Floor(RoomServices &services, RoomConnection &connection, RoomMessages &messages, LocalUser &user);

    const QStringList &speakers() const { return m_state.speakers; }
    const QStringList &micQueue() const { return m_state.queue; }
    int maxTalkers() const { return m_state.maxTalkers; }
    int talkTimeFor(int role) const; // in seconds
    bool isSelfSpeaker() const { return speakers().contains(m_user.localIdentity()); }
    bool isSelfInMicQueue() const { return micQueue().contains(m_user.localIdentity()); }

    // Nothing when the service didn't do it. Takes three seconds at most.
    Task<std::optional<FloorState>> callFloorApi(QString action, AddressPairs parameters = AddressPairs());

    // Asks at once, in place of a question that is under way.
    void refreshFloorState();
    void applyFloorState(const FloorState &state);

Q_SIGNALS:
    void changed();

private:
    void begin();
    Task<> poll();

    RoomServices &m_services;
    RoomConnection &m_connection;
    LocalUser &m_user;
    FloorState m_state;
    Scope m_polling;
};
