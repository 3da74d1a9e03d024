// The changes of somebody's role that staff can make, in the order in which menus list them.
#pragma once

#include "admin/AdminPermissions.h"

struct RoleChange {
    int role;        // the new one
    bool isForStaff; // offered for staff; otherwise for members and visitors
    bool AdminPermissions::*needs;
    const char *inRoom;  // the entry's id in the menu of somebody in the room
    const char *inPanel; // its id on the panel's list of members, where everybody is a member already

    bool fits(int present) const; // whether it can be offered for somebody with this role
};

const QList<RoleChange> &roleChanges();
