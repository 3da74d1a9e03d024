// What the staff do in the control panel: to records, and to people who may not be here any more.
//
// Each asks first, then asks the service, then tells how it went. They belong to the room's session, so a panel that is
// closed ends none half way. A panel that is open hears of them, and loads anew.
#pragma once

#include "admin/Outcome.h"
#include "admin/PanelRecords.h"

class MemberChanges;

class PanelActions : public QObject
{
    Q_OBJECT

public:
    PanelActions(const Ui &ui, ServiceApi &api, RoomSession &session);
    ~PanelActions() override;

    const ModerationCalls &calls() const { return m_calls; }

    void unban(const BanRecord &ban);

    // `others` are those that stay in force beside it; of whom doesn't matter.
    void removeMute(const MuteRecord &mute, const QList<MuteRecord> &others);
    void updateMute(const MuteRecord &mute, const QList<MuteRecord> &others); // asks what it shall be

    void banOnlineUser(const OnlineUser &user, BanKind kind); // he has to go at once
    void banFromLog(const ActivityLogEntry &entry, BanKind kind);

    void clearActivityLog();
    void deleteAllReports();

    // For what else the panel does: asks, does it when the user is sure, and tells.
    using Action = std::function<Task<Outcome>()>;
    void run(const Question &question, Action action, Clock::Duration settling = {});
    Task<> carryOutAndTell(Action action, Clock::Duration settling = {}); // until the service's records show it

    MemberChanges &members() const { return *m_members; }

Q_SIGNALS:
    void changed(); // something that the dashboard shows, perhaps also by others: the service refused
    void userBanned(qint64 userId);
    void logCleared();

private:
    void ban(const OnlineUser &user, BanKind kind, const Question &question, bool isHere);
    Task<> chooseMute(MuteRecord mute, QList<MuteRecord> others);
    void order(const MuteRecord &before, QList<MuteRecord> now);
    void sendOut(qint64 userId, const QString &name, BanKind kind);

    const Ui &m_ui;
    RoomSession &m_session;
    const ModerationCalls m_calls;
    std::unique_ptr<MemberChanges> m_members;
    Scope m_flows;
};
