// The changes that staff make to single people on the service, and their results. The caller
// tells the room and the user.
#pragma once

#include "admin/RoomRecords.h"

class ModerationChanges
{
public:
    ModerationChanges(const Ui &ui, RoomSession &session, const ModerationCalls &calls)
        : m_clock(ui.clock), m_session(session), m_calls(calls), m_records(ui.texts, calls)
    {}

    Task<ChangeResult> giveRole(ModerationTarget target, int role) const;
    Task<ChangeResult> mute(ModerationTarget target, MuteType type, int minutes) const;
    Task<ChangeResult> unmute(ModerationTarget target, MuteType type) const;
    Task<ChangeResult> ban(ModerationTarget target, BanKind kind, int minutes);

    // For mutes and bans that the control panel lists
    Task<ChangeResult> changeMute(MuteRecord mute, MuteType type) const;
    Task<ChangeResult> liftMute(MuteRecord mute) const;
    Task<ChangeResult> liftBan(BanRecord ban) const; // and all other records of the same person or network

private:
    Task<ChangeResult> banOnce(ModerationTarget target, BanKind kind, int minutes) const;
    Task<std::optional<bool>> isBanned(ModerationTarget target, BanKind kind, int minutes) const;
    Task<std::optional<bool>> isMuted(ModerationTarget target, MuteType type) const;

    Clock &m_clock;
    RoomSession &m_session;
    const ModerationCalls &m_calls;
    const RoomRecords m_records;
    QHash<QString, Eventual<ChangeResult>> m_bansUnderWay;
};
