// What the staff do to one person: they change his role, mute him, remove or ban him, or look up how he is connected.
//
// All actions take the same steps: a question to the user if there is one, a notice that it is being done, the request
// to the service, a notice of the result, and the command to the room. The request belongs to the user's account; the
// rest belongs to the room's session, so closing the menu doesn't cut it off.
#pragma once

#include "admin/Removals.h"

class MemberActions
{
public:
    MemberActions(const Ui &ui, RoomSession &session, const ModerationCalls &calls)
        : m_ui(ui), m_session(session), m_calls(calls), m_removals(ui, session, calls)
    {}

    void changeParticipantRole(const ModerationTarget &target, int role);
    void muteParticipant(const ModerationTarget &target, MuteType type); // asks the user for how long
    void unmuteParticipant(const ModerationTarget &target, MuteType type);
    void banParticipant(const ModerationTarget &target, BanKind kind); // asks the user for how long
    void kickParticipant(const ModerationTarget &target);
    void showParticipantUserInfo(const ModerationTarget &target);

private:
    Task<std::optional<int>> askHowLong(QVariantMap question) const; // in minutes

    Task<> changeRole(ModerationTarget target, int role);
    Task<> mute(ModerationTarget target, MuteType type);
    Task<> unmute(ModerationTarget target, MuteType type);
    Task<> ban(ModerationTarget target, BanKind kind);
    Task<> kick(ModerationTarget target);

    void announce(const QString &key, const ModerationTarget &target, MuteType type);
    bool hasSession() const; // else the user is told
    ModerationChanges changes() const { return {m_ui, m_session, m_calls}; }
    QString withDuration(const QString &sentence, int minutes) const;

    const Ui &m_ui;
    RoomSession &m_session;
    const ModerationCalls &m_calls;
    Removals m_removals;
    Scope m_flows;
};
