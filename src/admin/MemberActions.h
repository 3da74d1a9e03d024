// What the staff do to one person: role, mutes, kick and bans; and what they look up of him.
//
// All go the same way: a question where there is something to ask, a notice that it is under way, the service, then
// the room, and a notice of how it went. They belong to the room's session, so a closed menu ends none of them half way.
#pragma once

#include "admin/ModerationChanges.h"
#include "admin/Outcome.h"

class MemberActions
{
public:
    MemberActions(const Ui &ui, RoomSession &session, const ModerationCalls &calls)
        : m_ui(ui), m_session(session), m_calls(calls), m_changes(ui, session, calls)
    {
    }

    void changeParticipantRole(const ModerationTarget &target, int role);
    void muteParticipant(const ModerationTarget &target, MuteType type); // asks for how long
    void unmuteParticipant(const ModerationTarget &target, MuteType type);
    void banParticipant(const ModerationTarget &target, BanKind kind); // asks for how long
    void kickParticipant(const ModerationTarget &target);
    void showParticipantUserInfo(const ModerationTarget &target);

private:
    Task<std::optional<int>> askHowLong(QVariantMap question) const; // in minutes

    // Each is one of the above from its question to its end ..
    Task<> changeRole(ModerationTarget target, int role);
    Task<> mute(ModerationTarget target, MuteType type);
    Task<> unmute(ModerationTarget target, MuteType type);
    Task<> ban(ModerationTarget target, BanKind kind);
    Task<> kick(ModerationTarget target);

    // .. and what it does when all is said.
    Task<Outcome> giveRole(ModerationTarget target, int role, QVariantMap values);
    Task<Outcome> addMute(ModerationTarget target, MuteType type, int minutes);
    Task<Outcome> removeMute(ModerationTarget target, MuteType type);
    Task<Outcome> sendAway(ModerationTarget target, BanKind kind, int minutes);

    void announce(const QString &key, const ModerationTarget &target, QVariantMap values = {});
    QJsonObject timeSpan(int minutes) const;
    QString withDuration(const QString &sentence, int minutes) const;

    const Ui &m_ui;
    RoomSession &m_session;
    const ModerationCalls &m_calls;
    ModerationChanges m_changes;
    Scope m_flows;
};
