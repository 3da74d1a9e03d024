// What the user may do to one person of the room. The service tells it for the pair of their roles, and it holds only
// as far as the user's own rights in the room go.
#pragma once

#include "base/Permissions.h"

#include <QJsonObject>

class LocalUser;

struct AdminPermissions {
    bool canAddAsMember = false;
    bool canAddAsAdmin = false;
    bool canAddAsFemaleAdmin = false;
    bool canAddAsBlueAdmin = false;
    bool canAddAsSuperAdmin = false;
    bool canDemoteToMember = false;
    bool canChangeToAdmin = false;
    bool canChangeToFemaleAdmin = false;
    bool canChangeToBlueAdmin = false;
    bool canChangeToSuperAdmin = false;
    bool canMuteChat = false;
    bool canMuteMic = false;
    bool canMuteCamera = false;
    bool canBanDevice = false;
    bool canBanIp = false;
    bool canKick = false;
    bool canPrivateChat = false; // no right of the user's own stands against this one
    bool canGrantMic = false;
    bool canRevokeMic = false;
    bool canViewUserInfo = false;

    bool operator==(const AdminPermissions &) const = default;
};

// Throws FailureError when one is neither true nor false.
AdminPermissions readAdminPermissions(const QJsonObject &json);
AdminPermissions maskAdminPermissions(AdminPermissions permissions, Permissions mask);
AdminPermissions applyRolePermissionMask(const LocalUser &user, const AdminPermissions &permissions);

// Whether there is anything to ask the service for.
bool canManageParticipants(const LocalUser &user);
