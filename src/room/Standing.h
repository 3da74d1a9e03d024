// What the service lets the user do in this room, and whether he may be here at all.
//
// The service answers with a room token and all his rights. The first token has let him in; the latest one opens the next
// connection, and is the credential for calls about the stage. What is decided while nothing reaches the user, he learns
// only by asking: whether he is banned, has another role, or may no longer show his camera. So the service is asked
// again, until it answers, as soon as his connection is back, and right after he has entered with a token that was
// fetched earlier. A whole hall comes back at once, so each program waits for a moment of its own first.
#pragma once

#include "room/LocalUser.h"
#include "room/RoomNeeds.h"

class Standing : public QObject
{
    Q_OBJECT

public:
    Standing(RoomNeeds &needs, const RoomJoin &join, const RoomTokenResult &grant, LocalUser &user);

    const QString &roomToken() const { return m_roomToken; }
    const QUrl &mediaServer() const { return m_mediaServer; }

    // Asks the service, until it answers.
    Task<> renew();

    // Asks once, for the next connection. Throws a FailureError when the answer can't be read.
    Task<RoomTokenResult> ask();
    // Whether this refusal keeps out somebody whose connection was broken. If not, his latest token still lets him in.
    static bool keepsOut(const RoomTokenResult &refusal);

    // Somebody says that the room's rules have changed, to all who are there.
    void renewAmong(qsizetype others);

    // For RoomConnection: the user is in the room, with so many others, or in it again; and his connection is broken.
    void follow(qsizetype others, bool isBack);
    void rest() { m_following.end(); }

Q_SIGNALS:
    void granted(const RoomTokenResult &grant); // he may stay, and this is what he may do
    void over(const QString &reason); // he may not be here any more
    // The connection is back, and this program's moment has come: whoever knows things from the service asks it now
    // whether they still hold.
    void returned();

private:
    void take(const RoomTokenResult &grant);
    void takeAddresses(const RoomTokenResult &grant);
    Task<> keepAsking(Clock::Duration moment, bool isKnown, bool isBack);
    Task<bool> hasAnswer();
    Clock::Duration timeUntilRefresh() const;

    RoomNeeds &m_needs;
    Clock &m_clock;
    const RoomJoin m_join;
    LocalUser &m_user;

    QString m_roomToken;
    QUrl m_mediaServer;
    Clock::Duration m_askedAt; // for the latest token
    bool m_isAdmitted = false; // by an answer that wasn't fetched in advance
    Turns m_turns;
    Scope m_following;
};

// Varies a time by a third, so that not all people of a full room do something in the same second.
Clock::Duration roughly(Clock::Duration time);
