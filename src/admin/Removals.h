// Makes people leave the room, and bans them.
//
// Somebody's program leaves when it is ordered to. A broken connection can swallow that order, so the room's outbox
// repeats it. Everybody sees whether he has gone, and nobody reads "removed" before it is so. The service's record of a ban
// keeps him from coming back. He reads of the ban only when there is one.
#pragma once

#include "admin/ModerationChanges.h"
#include "admin/Outcome.h"

class Removals
{
public:
    Removals(const Ui &ui, RoomSession &session, const ModerationCalls &calls)
        : m_ui(ui), m_session(session), m_calls(calls)
    {}

    Task<> kick(ModerationTarget target);

    struct Ban {
        BanKind kind;
        int minutes;
        QString progress, done, refused; // what the user reads
    };
    Task<Outcome> ban(ModerationTarget target, Ban ban);

private:
    struct Removal {
        ModerationTarget target;
        QString command = {}; // of a ban
        QJsonObject span = {};
        bool isHere = true; // when he was ordered to go
        bool isBelow = true; // else his program leaves only when the service says so
        Eventual<bool> isRecorded = {}; // the ban
        Eventual<bool> gone = {}; // false when he is still here after two minutes
    };
    using Order = std::shared_ptr<Removal>;

    static Task<Outcome> record(Ui ui, ModerationChanges changes, Order order, QPointer<RoomSession> room, Ban ban);
    Order begin(Removal removal);
    void tellToGo(const Removal &removal, bool isBanned);
    Task<> watch(Order order);
    Task<bool> seeHimOut(Order order);
    void announce(const QString &key, const ModerationTarget &target);

    const Ui &m_ui;
    RoomSession &m_session;
    const ModerationCalls &m_calls;
    Scope m_watching;
};

// What is sent with an order that holds for some minutes; nothing for one without an end.
QJsonObject timeSpan(const Clock &clock, int minutes);
