// Sees to it that the others' programs know the user's present role and mutes.
//
// They believe only what the service has stamped on his connection. It does that when he enters, and needn't do it again
// when something changes. Then new staff would be ignored, and somebody who was unmuted wouldn't be read by whoever came
// later. So when the stamp hasn't followed a change after some seconds, this enters the room once more with a fresh
// token, at a moment when the user is neither on the stage nor waits for it nor shows his camera. The others see him
// neither leave nor come. That happens once for each change: a stamp that says something else even then is left alone.
#pragma once

#include "room/AudioTransitions.h"
#include "room/Floor.h"
#include "room/OwnCamera.h"

class OwnStamp
{
public:
    OwnStamp(Clock &clock, const LocalUser &user, Standing &standing, RoomConnection &connection,
             const ServiceRecords &records, const Mutes &mutes, const Floor &floor, const OwnCamera &camera,
             AudioTransitions &transitions);

private:
    struct Stamp {
        int role = 0;
        std::array<bool, 4> isMuted = {}; // in the order of MuteStatus::kinds

        bool operator==(const Stamp &) const = default;
    };

    Stamp stampOf(int role, const MuteStatus &mutes) const;
    Stamp wanted() const { return stampOf(m_user.localRole(), m_mutes.own()); }
    Stamp present() const;
    bool isOutdated() const { return wanted() != m_settled && wanted() != present(); }
    bool isBusy() const;
    void follow();
    Task<> renew();

    Clock &m_clock;
    const LocalUser &m_user;
    Standing &m_standing;
    RoomConnection &m_connection;
    const ServiceRecords &m_records;
    const Mutes &m_mutes;
    const Floor &m_floor;
    const OwnCamera &m_camera;
    AudioTransitions &m_transitions;
    Stamp m_granted; // as his latest token has it
    std::optional<Stamp> m_settled; // what was right when he entered, or what not even a new token would change
    bool m_isEntering = false;
    QObject m_context;
    Scope m_renewing;
};
