// All rights that staff can have in a room, grouped as the editor shows them.
#pragma once

#include "base/Permissions.h"

#include <QColor>
#include <QList>

struct PermissionEntry {
    Permission bit;
    QString key; // the right's name is the text "permissions.<key>"
    QString icon;
};

struct PermissionGroup {
    QString name; // the group's title is the text "permissions.group_<name>"
    QColor color;
    QString icon;
    QList<PermissionEntry> entries;
};

// The rights that somebody with this role can be given: as groups, and as one mask.
QList<PermissionGroup> permissionCatalogForRole(int role);
Permissions maxPermissionMaskForRole(int role);
