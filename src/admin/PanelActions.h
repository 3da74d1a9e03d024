// What the staff do in the control panel: to records, and to people who may have left the room.
//
// Each action asks the user, then the service, and tells the result. The actions belong to the room's session, so
// closing the panel doesn't cut them off. An open panel loads its records anew after each of them.
#pragma once

#include "admin/ModerationChanges.h"
#include "admin/Outcome.h"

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

    // For the panel's other actions: asks the user, runs `action` if he agrees, and tells the result.
    using Action = std::function<Task<Outcome>()>;
    void run(const Question &question, Action action, Clock::Duration settling = {});
    // `settling`: how long the service's records take to show the change.
    Task<> carryOutAndTell(Action action, Clock::Duration settling = {});

    // To be called when something that the dashboard shows may have changed.
    void markChanged() { Q_EMIT changed(); }

    MemberChanges &members() const { return *m_members; }

Q_SIGNALS:
    void changed();
    void userBanned(const OnlineUser &user);
    void logCleared();

private:
    void ban(const OnlineUser &user, BanKind kind, const Question &question);
    Task<> chooseMute(MuteRecord mute);
    Task<> orderMutes(MuteRecord before, ChangeResult result, QList<MuteRecord> otherwise);
    void sendOut(const QStringList &identities, const QString &name, BanKind kind);

    const Ui &m_ui;
    RoomSession &m_session;
    const ModerationCalls m_calls;
    ModerationChanges m_changes;
    std::unique_ptr<MemberChanges> m_members;
    Scope m_flows;
};
