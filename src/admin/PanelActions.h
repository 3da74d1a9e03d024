// What the staff do in the control panel: to records, and to people who may not be here any more.
//
// Each asks first, then asks the service, then tells how it went. They belong to the room's session, so a panel that is
// closed ends none half way. A panel that is open hears of them, and loads anew.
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
    void updateMute(const MuteRecord &mute); // asks what it shall be

    // Whoever is in the room has to go at once.
    void banOnlineUser(const OnlineUser &user, BanKind kind);
    void banFromLog(const ActivityLogEntry &entry, BanKind kind);

    void clearActivityLog();
    void deleteAllReports();

    // For what else the panel does: asks, does it when the user is sure, and tells.
    using Action = std::function<Task<Outcome>()>;
    void run(const Question &question, Action action, Clock::Duration settling = {});
    Task<> carryOutAndTell(Action action, Clock::Duration settling = {}); // until the service's records show it

    // Something that the dashboard shows may be different.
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
