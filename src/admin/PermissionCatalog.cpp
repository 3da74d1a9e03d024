/*
 * Holds one table of rights and derives from it what a role can be given. permissionCatalogForRole
 * cuts the table down by testing each right with normalizePermissionMask, and
 * maxPermissionMaskForRole joins what is left into one mask. So the rights on offer and the
 * largest mask always agree. A right that isn't in the table is neither offered nor part of that
 * mask.
 */
#include "PermissionCatalog.h"

using enum Permission;

// The table is built on the first call and then shared, so it is handed out as const.
static const QList<PermissionGroup> &allGroups()
{
    // The groups and their entries are shown in this order.
    static const QList<PermissionGroup> groups{
        {"messages",
         0x4CAF50,
         "campaign",
         {{CanSendMessage, "can_send_message", "campaign"},
          {CanSendPoll, "can_send_poll", "poll"},
          {CanClearChat, "can_clear_chat", "delete-sweep"}}},
        {"moderation",
         0xF44336,
         "gavel",
         {{CanViewUserInfo, "can_view_user_info", "info"},
          {CanKick, "can_kick", "person-remove"},
          {CanBan, "can_ban", "block"},
          {CanMute, "can_mute", "volume-off"},
          {CanGrantMic, "can_grant_mic", "mic"},
          {CanRevokeMic, "can_revoke_mic", "mic-off"}}},
        {"management",
         0x2196F3,
         "manage-accounts",
         {{CanAddMember, "can_add_member", "person-add"},
          {CanAddAdmin, "can_add_admin", "shield"},
          {CanAddFemaleAdmin, "can_add_female_admin", "shield"},
          {CanDemoteToMember, "can_demote_to_member", "remove-moderator"},
          {CanChangeToAdmin, "can_change_to_admin", "shield"},
          {CanChangeToFemaleAdmin, "can_change_to_female_admin", "shield"},
          {CanAddBlueAdmin, "can_add_blue_admin", "local-police"},
          {CanAddSuperAdmin, "can_add_super_admin", "local-police"},
          {CanChangeToBlueAdmin, "can_change_to_blue_admin", "local-police"},
          {CanChangeToSuperAdmin, "can_change_to_super_admin", "local-police"}}},
        {"dashboard",
         0x9C27B0,
         "admin-panel-settings",
         {{CanAccessDashboard, "can_access_dashboard", "admin-panel-settings"},
          {CanDashboardInfo, "can_dashboard_info", "info"},
          {CanDashboardMembers, "can_dashboard_members", "groups"},
          {CanDashboardOnline, "can_dashboard_online", "people-alt"},
          {CanDashboardBans, "can_dashboard_bans", "gavel"},
          {CanDashboardActivityLog, "can_dashboard_activity_log", "history"},
          {CanDashboardMutes, "can_dashboard_mutes", "volume-off"},
          {CanDashboardReports, "can_dashboard_reports", "assignment"},
          {CanDashboardSettings, "can_dashboard_settings", "settings"},
          {CanDashboardSongs, "can_dashboard_songs", "library-music"},
          {CanDashboardChallenges, "can_dashboard_challenges", "emoji-events"}, // to hold quizzes; it opens no tab
          {CanDashboardTavuAi, "can_dashboard_tavu_ai", "smart-toy"}}},
    };
    return groups;
}

// Supervisors can be given only some of the rights.
static bool isForRole(Permission bit, int role)
{
    // A green supervisor gets this right with the one to read the activity log, and needs it for nothing else.
    if (role == roles::greenSupervisor && bit == CanAccessDashboard)
        return false;
    // Normalizes a mask with this right alone: if the bit is still there afterwards, the role can
    // have it. Only this bit is tested, whatever else the result holds.
    return normalizePermissionMask(role, bit).testFlag(bit);
}

QList<PermissionGroup> permissionCatalogForRole(int role)
{
    // Works on a copy. QList shares its data until one side changes it, so the removals below
    // leave the table whole.
    QList<PermissionGroup> groups = allGroups();
    for (PermissionGroup &group : groups)
        group.entries.removeIf([role](const PermissionEntry &entry) { return !isForRole(entry.bit, role); });
    // This has to follow the loop, which is what empties the groups; otherwise the editor would
    // show titles with nothing under them.
    groups.removeIf([](const PermissionGroup &group) { return group.entries.isEmpty(); });
    return groups;
}

Permissions maxPermissionMaskForRole(int role)
{
    Permissions all;
    // Being const, the list isn't detached by the loop. A role that can be given nothing ends with
    // an empty mask.
    const auto groups = permissionCatalogForRole(role);
    for (const PermissionGroup &group : groups) {
        for (const PermissionEntry &entry : group.entries)
            all |= entry.bit;
    }
    return all;
}
