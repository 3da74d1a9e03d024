/*
 * Holds the table of the panel's tabs and picks from it those that a user may open. Each row joins
 * a tab's id, look, rights and view with the function that creates its object, so AdminPanel can
 * open a tab without knowing its class.
 */
#include "AdminPanelTabs.h"

#include "admin/ActionReports.h"
#include "admin/ActiveMutes.h"
#include "admin/ActivityLog.h"
#include "admin/AssistantSettings.h"
#include "admin/Bans.h"
#include "admin/OnlineUsers.h"
#include "admin/RoomInfo.h"
#include "admin/RoomMembers.h"
#include "admin/RoomSettingsForm.h"
#include "admin/RoomSongList.h"

// Gives the constructors of all tab classes one common signature, which the table can store. A tab
// class must therefore derive from QObject and be constructible from PanelNeeds alone.
template <typename Tab>
static std::unique_ptr<QObject> make(const PanelNeeds &needs)
{
    return std::make_unique<Tab>(needs);
}

static const QList<AdminPanelTab> &adminPanelTabs()
{
    using enum Permission;
    // Built at the first call and shared from then on. The order of the rows matters beyond the
    // list: when a user loses the open tab, AdminPanel opens the first one left. Rights joined
    // with | are alternatives, so CanDashboardSettings alone also opens "songs" and "tavu_ai".
    static const QList<AdminPanelTab> tabs{
        {"info", "info", 0x2563EB, CanDashboardInfo, "RoomInfoTab", make<RoomInfo>},
        {"members", "groups", 0x4F46E5, CanDashboardMembers, "MembersTab", make<RoomMembers>},
        {"settings", "settings", 0x7C3AED, CanDashboardSettings, "RoomSettingsTab", make<RoomSettingsForm>},
        {"online", "people-alt", 0x16A34A, CanDashboardOnline, "OnlineUsersTab", make<OnlineUsers>},
        {"songs", "library-music", 0xDB2777, CanDashboardSongs | CanDashboardSettings, "RoomSongsTab",
         make<RoomSongList>},
        {"tavu_ai", "smart-toy", 0x9333EA, CanDashboardTavuAi | CanDashboardSettings, "AssistantSettingsTab",
         make<AssistantSettings>},
        {"bans", "gavel", 0xDC2626, CanDashboardBans, "BansTab", make<Bans>},
        {"mutes", "volume-off", 0xEA580C, CanDashboardMutes, "MutesTab", make<ActiveMutes>},
        {"reports", "assignment", 0xD97706, CanDashboardReports, "ReportsTab", make<ActionReports>},
        {"activity_log", "history", 0x0891B2, CanDashboardActivityLog, "ActivityLogTab", make<ActivityLog>},
    };
    return tabs;
}

QList<AdminPanelTab> visibleAdminTabs(const LocalUser &user)
{
    QList<AdminPanelTab> tabs = adminPanelTabs();
    // Works on a copy of the list, so the shared table keeps its rows.
    tabs.removeIf([&](const AdminPanelTab &tab) { return !user.hasPermissionBit(tab.opensWith); });
    return tabs;
}
