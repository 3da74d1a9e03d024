// The chat's way out. It takes a quarter of a minute until a silent network is noticed, so what went into it is sent
// again when the connection is back: no faster than the others' flood guards let it pass, and without what was deleted
// meanwhile. Who has a message already drops the second one.
#pragma once

#include "chat/ChatNeeds.h"
#include "chat/FloodGuard.h"
#include "room/RoomSession.h"

class Outbox : public QObject
{
    Q_OBJECT

public:
    Outbox(const ChatNeeds &needs, RoomSession &session, FloodGuard &guard);

    Eventual<> send(const QJsonObject &message, const QStringList &to);

private:
    struct Sent {
        QJsonObject message;
        QStringList to;
        qint64 at;
    };

    void findLost();
    Task<> repeatLost();
    Task<> repeatEach();
    bool isDue(const QJsonObject &message);

    Clock &m_clock;
    RoomSession &m_session;
    FloodGuard &m_guard;
    QList<Sent> m_latest; // of the last minute
    QList<Sent> m_lost;   // perhaps
    Scope m_repeating;
};
