// What somebody may do in a room: one bit for each right, as the service stores them.
#pragma once

#include "base/Roles.h"

#include <QFlags>
#include <QJsonValue>

enum class Permission {
    CanSendMessage = 0x1, // to everybody at once, as an announcement
    CanSendPoll = 0x2,
    CanClearChat = 0x4,

    CanViewUserInfo = 0x8,
    CanKick = 0x10,
    CanBan = 0x20,
    CanMute = 0x40,
    CanGrantMic = 0x80,
    CanRevokeMic = 0x100,

    CanAddMember = 0x200,
    CanAddAdmin = 0x400,
    CanAddFemaleAdmin = 0x800,
    CanDemoteToMember = 0x1000,
    CanChangeToAdmin = 0x2000,
    CanChangeToFemaleAdmin = 0x4000,
    // BlueAdmin is the blue supervisor, and SuperAdmin the green one.
    CanAddBlueAdmin = 0x8000000,
    CanAddSuperAdmin = 0x10000000,
    CanChangeToBlueAdmin = 0x20000000,
    CanChangeToSuperAdmin = 0x40000000,

    CanAccessDashboard = 0x8000,
    CanDashboardInfo = 0x10000,
    CanDashboardMembers = 0x20000,
    CanDashboardOnline = 0x40000,
    CanDashboardBans = 0x80000,
    CanDashboardActivityLog = 0x100000,
    CanDashboardMutes = 0x200000,
    CanDashboardReports = 0x400000,
    CanDashboardSettings = 0x800000,
    CanDashboardSongs = 0x1000000,
    CanDashboardChallenges = 0x2000000,
    CanDashboardTavuAi = 0x4000000,
};
Q_DECLARE_FLAGS(Permissions, Permission)
Q_DECLARE_OPERATORS_FOR_FLAGS(Permissions)

// What a role (see Roles.h) brings.
Permissions defaultPermissionMask(int role);

// The mask without the rights that nobody of that role may have.
Permissions normalizePermissionMask(int role, Permissions mask);

// What the service gives to somebody. Where it names no mask, he has what his role brings.
Permissions readPermissions(int role, const QJsonValue &mask);
