// What the user may do to one person in the room. The service answers for the roles of both. The user's own rights in
// the room can only narrow its answer.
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
    bool canPrivateChat = false; // needs no right of the user's own
    bool canGrantMic = false;
    bool canRevokeMic = false;
    bool canViewUserInfo = false;

    bool operator==(const AdminPermissions &) const = default;
};

// Throws FailureError when a value is neither true nor false.
AdminPermissions readAdminPermissions(const QJsonObject &json);
AdminPermissions maskAdminPermissions(AdminPermissions permissions, Permissions mask);
AdminPermissions applyRolePermissionMask(const LocalUser &user, const AdminPermissions &permissions);

// Without what takes an order to the person's own program, which obeys only those who stand above him. The service may
// grant these rights among equals, too, but then nothing would happen.
AdminPermissions withoutOrders(AdminPermissions permissions);

// Whether the service is asked which rights the user has over somebody. Agreed: one of six rights decides that. Who has
// only others, such as taking back the microphone, sees no entries for staff.
bool canManageParticipants(const LocalUser &user);
