// What the staff change about single people on the service, and what became of it. What the room is told of it, and the
// user, comes after.
#pragma once

#include "admin/RoomRecords.h"

class ModerationChanges
{
public:
    ModerationChanges(const Ui &ui, RoomSession &session, const ModerationCalls &calls)
        : m_clock(ui.clock), m_session(session), m_calls(calls), m_records(ui.texts, calls)
    {
    }

    Task<ChangeResult> giveRole(ModerationTarget target, int role) const;
    Task<ChangeResult> mute(ModerationTarget target, MuteType type, int minutes) const;
    Task<ChangeResult> unmute(ModerationTarget target, MuteType type) const;
    Task<ChangeResult> ban(ModerationTarget target, BanKind kind, int minutes);

    // Those of the control panel's records
    Task<ChangeResult> changeMute(MuteRecord mute, MuteType type) const;
    Task<ChangeResult> liftMute(MuteRecord mute) const;
    Task<ChangeResult> liftBan(BanRecord ban) const; // and all others that the same person or network has

private:
    Task<ChangeResult> banOnce(ModerationTarget target, BanKind kind, int minutes) const;
    Task<std::optional<bool>> isBanned(ModerationTarget target, BanKind kind) const;
    Task<std::optional<bool>> isMuted(ModerationTarget target, MuteType type) const;

    Clock &m_clock;
    RoomSession &m_session;
    const ModerationCalls &m_calls;
    const RoomRecords m_records;
    QHash<QString, Eventual<ChangeResult>> m_bansUnderWay;
};
