/*
 * Compares the user's present role and mutes with what the others read about him, and enters the
 * room again when the two stay apart. Changes to the user, his mutes, a participant or his token,
 * and a reconnection, lead to follow(), which starts or ends a single renew() flow. m_settled
 * remembers the state that needs no further attempt, so that one mismatch doesn't lead to entering
 * again and again.
 */
#include "OwnStamp.h"

#include "room/LocalUser.h"
#include "room/ServiceRecords.h"

using namespace std::chrono_literals;

OwnStamp::OwnStamp(Clock &clock, const LocalUser &user, Standing &standing, RoomConnection &connection,
                   const ServiceRecords &records, const Mutes &mutes, const Floor &floor, const OwnCamera &camera,
                   AudioTransitions &transitions)
    : m_clock(clock), m_user(user), m_standing(standing), m_connection(connection), m_records(records), m_mutes(mutes),
      m_floor(floor), m_camera(camera), m_transitions(transitions),
      m_granted(stampOf(user.localRole(), user.mutesAtJoin()))
{
    const auto follow = [this] { this->follow(); };
    QObject::connect(&user, &LocalUser::changed, &m_context, follow);
    QObject::connect(&mutes, &Mutes::ownChanged, &m_context, follow);
    QObject::connect(&connection, &RoomConnection::participantChanged, &m_context, follow);
    QObject::connect(&standing, &Standing::granted, &m_context, [this](const RoomTokenResult &grant) {
        const Stamp stamp = stampOf(grant.roleCode, grant.mutes());
        // A renewed token that says the same as the last one must not clear m_settled, or the same
        // useless attempt would start over.
        if (std::exchange(m_granted, stamp) == stamp)
            return;
        m_settled.reset(); // what was of no use with the token before may be now
        this->follow();
    });
    QObject::connect(&connection, &RoomConnection::connected, &m_context, [this] { m_settled = wanted(); });
    QObject::connect(&connection, &RoomConnection::reconnected, &m_context, [this](bool isNewRoom) {
        if (isNewRoom)
            m_settled = wanted();
        // Only an entry that renew() has announced is reported as ended. The exchange clears the
        // mark, so a later reconnection doesn't report it again.
        if (std::exchange(m_isEntering, false))
            m_transitions.sendAudioTransitionEnd();
        this->follow();
    });
}

OwnStamp::Stamp OwnStamp::stampOf(int role, const MuteStatus &mutes) const
{
    Stamp stamp{.role = role};
    const MuteStatus now = mutes.at(m_clock.now());
    for (const auto &kind : MuteStatus::kinds)
        stamp.isMuted[kind.place] = (now.*kind.mute).isOn;
    return stamp;
}

// What the others read. Where the service stamps nothing at all, there is nothing to mend.
OwnStamp::Stamp OwnStamp::present() const
{
    const ServiceRecord record = m_records.of(m_user.localIdentity());
    return record.exists ? stampOf(record.role.value_or(0), record.mutes) : wanted();
}

bool OwnStamp::isBusy() const
{
    return !m_connection.isConnected() || !m_floor.leavingRequest().isEmpty() || m_camera.state() != OwnCamera::Off;
}

void OwnStamp::follow()
{
    // When the mismatch goes away, for example because he is unmuted again within the five
    // seconds, the waiting flow is ended. A running one isn't started anew, as that would begin
    // its wait again.
    if (!isOutdated())
        m_renewing.end();
    else if (!m_renewing.isRunning())
        m_renewing.run(renew());
}

Task<> OwnStamp::renew()
{
    co_await m_clock.sleep(5s); // the service may be about to write it
    co_await m_standing.renew();
    // The fresh token holds just what the others read already, so entering with it would change
    // nothing.
    if (m_granted == present()) {
        m_settled = wanted();
        co_return;
    }
    while (isBusy())
        co_await m_clock.sleep(2s);
    m_isEntering = true;
    m_transitions.announceAudioTransition();
    co_await m_clock.sleep(300ms); // until the others know
    m_connection.enterOnceMore();
}
