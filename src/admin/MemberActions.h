// What the staff do to one person: they change his role, mute him, remove or ban him, or look up how he is connected.
//
// All actions take the same steps: a question to the user if there is one, a notice that it is being done, the request
// to the service, the command to the room, and a notice of the result. The actions belong to the room's session, so
// closing the menu doesn't cut them off.
#pragma once

#include "admin/ModerationChanges.h"
#include "admin/Outcome.h"

class MemberActions
{
public:
    MemberActions(const Ui &ui, RoomSession &session, const ModerationCalls &calls)
        : m_ui(ui), m_session(session), m_calls(calls), m_changes(ui, session, calls)
    {}

    void changeParticipantRole(const ModerationTarget &target, int role);
    void muteParticipant(const ModerationTarget &target, MuteType type); // asks the user for how long
    void unmuteParticipant(const ModerationTarget &target, MuteType type);
    void banParticipant(const ModerationTarget &target, BanKind kind); // asks the user for how long
    void kickParticipant(const ModerationTarget &target);
    void showParticipantUserInfo(const ModerationTarget &target);

private:
    Task<std::optional<int>> askHowLong(QVariantMap question) const; // in minutes

    // One flow for each function above: it asks the user ..
    Task<> changeRole(ModerationTarget target, int role);
    Task<> mute(ModerationTarget target, MuteType type);
    Task<> unmute(ModerationTarget target, MuteType type);
    Task<> ban(ModerationTarget target, BanKind kind);
    Task<> kick(ModerationTarget target);

    // .. and one for what happens when he has agreed.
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
