/*
 * Turns a role and the mask sent for it into a set of rights. A mask that is a number counts, and
 * otherwise the role's default does; either one then passes through normalizePermissionMask(),
 * which cuts down the two supervisor roles alone.
 */
#include "Permissions.h"

#include "Json.h"

using enum Permission;

// Bits 0 to 30, up to CanChangeToSuperAdmin. The sign bit stays out, so the value fits an int.
static constexpr Permissions all = Permissions::fromInt(0x7FFFFFFF);
static constexpr Permissions ofSupervisors = CanSendMessage | CanSendPoll | CanClearChat | CanViewUserInfo | CanKick |
                                             CanBan | CanMute | CanGrantMic | CanRevokeMic | CanAddMember;

Permissions defaultPermissionMask(int role)
{
    switch (role) {
    case roles::member:
        return CanSendMessage | CanSendPoll; // Agreed: members have these two, though only staff can use them.
    case roles::admin:
    case roles::femaleAdmin:
        return ofSupervisors | CanAccessDashboard | CanDashboardInfo | CanDashboardMembers | CanDashboardOnline |
               CanDashboardActivityLog;
    case roles::blueSupervisor:
        return ofSupervisors;
    case roles::greenSupervisor:
        return ofSupervisors | CanAccessDashboard | CanDashboardActivityLog;
    case roles::root:
    case roles::master:
        return all;
    default:
        return {};
    }
}

Permissions normalizePermissionMask(int role, Permissions mask)
{
    if (role == roles::blueSupervisor)
        return mask & ofSupervisors;
    if (role != roles::greenSupervisor)
        return mask;
    // Who reads the activity log has to open the dashboard for it.
    const Permissions log =
        mask.testFlag(CanDashboardActivityLog) ? CanDashboardActivityLog | CanAccessDashboard : Permissions();
    // With CanKick and CanDashboardActivityLog, 0x100010 becomes 0x108010. CanAccessDashboard
    // without the log is dropped.
    return (mask & (ofSupervisors | CanDemoteToMember | CanAddBlueAdmin | CanChangeToBlueAdmin)) | log;
}

Permissions readPermissions(int role, const QJsonValue &mask)
{
    // Masked before the cast, so that higher bits cannot overflow the int.
    const auto given = Permissions::fromInt(int(jsonInteger(mask).value_or(0) & all.toInt()));
    return normalizePermissionMask(role, mask.isDouble() ? given : defaultPermissionMask(role));
}
