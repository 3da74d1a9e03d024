// What the staff do in the control panel: to records, and to people who may have left the room.
//
// Each action asks the user, then the service, and tells the result. What he has ordered belongs to his account, and what
// is left to do in the room belongs to the room's session, so closing the panel cuts nothing off. An open panel loads its
// records anew after each action.
#pragma once

#include "admin/Removals.h"

class MemberChanges;

class PanelActions : public QObject
{
    Q_OBJECT

public:
    PanelActions(const Ui &ui, ServiceApi &api, RoomSession &session);
    ~PanelActions() override;

    const ModerationCalls &calls() const { return m_calls; }

    void unban(const BanRecord &ban);

    void removeMute(const MuteRecord &mute);
    void updateMute(const MuteRecord &mute); // asks the user for the new kind

    // If he is in the room, he is removed at once.
    void banOnlineUser(const OnlineUser &user, BanKind kind);
    void banFromLog(const ActivityLogEntry &entry, BanKind kind);

    void clearActivityLog();
    void deleteAllReports();

    // For the panel's other actions: asks the user, and carries `action` out if he agrees.
    void run(const Question &question, Outcome::Action action);
    Task<Outcome> carryOut(Outcome::Action action, QString matter = "records");

    MemberChanges &members() const { return *m_members; }

Q_SIGNALS:
    void changed(); // what the dashboard shows has changed once more, after the user's action was done
    void userBanned(const OnlineUser &user);
    void logCleared();

private:
    Task<> ban(OnlineUser user, BanKind kind, Question question);
    Task<> liftMute(MuteRecord mute, Question question);
    Task<> chooseMute(MuteRecord mute);
    Task<> orderMutes(MuteRecord before, std::optional<MuteStatus> instead);
    ModerationChanges changes() const { return {m_ui, m_session, m_calls}; }

    const Ui &m_ui;
    RoomSession &m_session;
    const ModerationCalls m_calls;
    Removals m_removals;
    std::unique_ptr<MemberChanges> m_members;
    Scope m_flows;
};
