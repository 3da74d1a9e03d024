#include "Permissions.h"

using enum Permission;

static constexpr Permissions all = Permissions::fromInt(0x7FFFFFFF);
static constexpr Permissions ofSupervisors = CanSendMessage | CanSendPoll | CanClearChat | CanViewUserInfo | CanKick |
                                             CanBan | CanMute | CanGrantMic | CanRevokeMic | CanAddMember;

Permissions defaultPermissionMask(int role)
{
    switch (role) {
    case 1:
        return CanSendMessage | CanSendPoll;
    case 2:
    case 3:
        return ofSupervisors | CanAccessDashboard | CanDashboardInfo | CanDashboardMembers | CanDashboardOnline |
               CanDashboardActivityLog;
    case 4:
        return ofSupervisors;
    case 5:
        return ofSupervisors | CanAccessDashboard | CanDashboardActivityLog;
    case 9:
    case 10:
        return all;
    default:
        return {};
    }
}

Permissions normalizePermissionMask(int role, Permissions mask)
{
    if (role == 4)
        return mask & ofSupervisors;
    if (role != 5)
        return mask;
    // Who reads the activity log has to open the dashboard for it.
    const Permissions log =
        mask.testFlag(CanDashboardActivityLog) ? CanDashboardActivityLog | CanAccessDashboard : Permissions();
    return (mask & (ofSupervisors | CanDemoteToMember | CanAddBlueAdmin | CanChangeToBlueAdmin)) | log;
}

Permissions readPermissions(int role, const QJsonValue &mask)
{
    const auto given = Permissions::fromInt(int(mask.toInteger() & all.toInt()));
    return normalizePermissionMask(role, mask.isDouble() ? given : defaultPermissionMask(role));
}
