// The changes that staff make to single people on the service, and their results. The caller
// tells the room and the user.
//
// A copy goes on after the user has left the room. Make it for each change, as the room's servers can change.
#pragma once

#include "admin/RoomRecords.h"

#include <QPointer>

class ModerationChanges
{
public:
    ModerationChanges(const Ui &ui, RoomSession &session, const ModerationCalls &calls)
        : m_clock(ui.clock), m_session(&session), m_calls(calls.lasting()), m_records(ui.texts, m_calls)
    {}

    Task<ChangeResult> giveRole(ModerationTarget target, int role) const;
    Task<ChangeResult> mute(ModerationTarget target, MuteType type, int minutes) const;
    Task<ChangeResult> unmute(ModerationTarget target, MuteType type) const;
    Task<ChangeResult> ban(ModerationTarget target, BanKind kind, int minutes) const;

    // For mutes and bans that the control panel lists
    Task<ChangeResult> changeMute(MuteRecord mute, MuteType type) const;
    Task<ChangeResult> liftMute(MuteRecord mute) const;
    Task<ChangeResult> liftBan(BanRecord ban) const; // and all other records of the same person or network

private:
    ServiceRecord recordOf(const QString &identity) const;
    Task<std::optional<bool>> isBanned(ModerationTarget target, BanKind kind, QDateTime until) const;
    Task<std::optional<bool>> isMuted(ModerationTarget target, MuteType type, QDateTime until) const;

    Clock &m_clock;
    QPointer<RoomSession> m_session;
    ModerationCalls m_calls;
    RoomRecords m_records;
};
