/*
 * Reads what the user may do to a person from the service's answer and narrows it by the user's
 * own rights. One table links each JSON key to its field and to the right it needs, and both
 * reading and masking walk through it, so a new permission needs a field and a row. Masking only
 * ever turns fields off.
 */
#include "AdminPermissions.h"

#include "base/JsonRecord.h"
#include "room/LocalUser.h"

namespace {

struct Flag {
    const char *key;
    // A pointer to the member, through which the loops below reach the field of whichever
    // AdminPermissions they have at hand.
    bool AdminPermissions::*flag;
    Permissions needs; // the user needs this right in the room, too
};

using enum Permission;

// The size must equal the number of rows. A larger one would compile but leave entries with a null
// key and a null member pointer, which the loops would then use. Several fields may hang on one
// right: CanMute governs chat, microphone and camera.
const std::array<Flag, 20> flags{{
    {"can_add_as_member", &AdminPermissions::canAddAsMember, CanAddMember},
    {"can_add_as_admin", &AdminPermissions::canAddAsAdmin, CanAddAdmin},
    {"can_add_as_female_admin", &AdminPermissions::canAddAsFemaleAdmin, CanAddFemaleAdmin},
    {"can_add_as_blue_admin", &AdminPermissions::canAddAsBlueAdmin, CanAddBlueAdmin},
    {"can_add_as_super_admin", &AdminPermissions::canAddAsSuperAdmin, CanAddSuperAdmin},
    {"can_demote_to_member", &AdminPermissions::canDemoteToMember, CanDemoteToMember},
    {"can_change_to_admin", &AdminPermissions::canChangeToAdmin, CanChangeToAdmin},
    {"can_change_to_female_admin", &AdminPermissions::canChangeToFemaleAdmin, CanChangeToFemaleAdmin},
    {"can_change_to_blue_admin", &AdminPermissions::canChangeToBlueAdmin, CanChangeToBlueAdmin},
    {"can_change_to_super_admin", &AdminPermissions::canChangeToSuperAdmin, CanChangeToSuperAdmin},
    {"can_mute_chat", &AdminPermissions::canMuteChat, CanMute},
    {"can_mute_mic", &AdminPermissions::canMuteMic, CanMute},
    {"can_mute_camera", &AdminPermissions::canMuteCamera, CanMute},
    {"can_ban_device", &AdminPermissions::canBanDevice, CanBan},
    {"can_ban_ip", &AdminPermissions::canBanIp, CanBan},
    {"can_kick", &AdminPermissions::canKick, CanKick},
    {"can_private_chat", &AdminPermissions::canPrivateChat, {}},
    {"can_grant_mic", &AdminPermissions::canGrantMic, CanGrantMic},
    {"can_revoke_mic", &AdminPermissions::canRevokeMic, CanRevokeMic},
    {"can_view_user_info", &AdminPermissions::canViewUserInfo, CanViewUserInfo},
}};

} // namespace

AdminPermissions readAdminPermissions(const QJsonObject &json)
{
    const JsonRecord record(json);
    AdminPermissions permissions;
    // If a value can't be read, the exception leaves here and the caller gets no half-filled
    // result.
    for (const Flag &flag : flags)
        permissions.*flag.flag = record.truth(QLatin1String(flag.key));
    return permissions;
}

AdminPermissions maskAdminPermissions(AdminPermissions permissions, Permissions mask)
{
    for (const Flag &flag : flags) {
        // An empty `needs` means that no right is asked for, so canPrivateChat passes any mask.
        // With a mask of CanMute alone, canMuteMic keeps its value and canKick becomes false.
        if (flag.needs && !mask.testAnyFlags(flag.needs))
            permissions.*flag.flag = false;
    }
    return permissions;
}

AdminPermissions applyRolePermissionMask(const LocalUser &user, const AdminPermissions &permissions)
{
    // From the master role upwards the service's answer counts as it is, without a look at the
    // user's own rights.
    return user.localRole() >= roles::master ? permissions
                                             : maskAdminPermissions(permissions, user.memberPermissions());
}

AdminPermissions withoutOrders(AdminPermissions permissions)
{
    // The mask holds every right except these three, so just the mute, ban and kick fields are
    // cleared, six in all.
    return maskAdminPermissions(permissions, ~(CanMute | CanBan | CanKick));
}

bool canManageParticipants(const LocalUser &user)
{
    return user.hasStaffAccess() &&
           user.hasPermissionBit(CanViewUserInfo | CanMute | CanKick | CanAddMember | CanGrantMic | CanBan);
}
