// All rights that somebody can be given in a room, as the editor lists them.
#pragma once

#include "base/Permissions.h"

#include <QColor>
#include <QList>

struct PermissionEntry {
    Permission bit;
    QString key; // its name is the text "permissions.<key>"
    QString icon;
};

struct PermissionGroup {
    QString name; // its title is the text "permissions.group_<name>"
    QColor color;
    QString icon;
    QList<PermissionEntry> entries;
};

// What somebody of that role can be given, and all of it in one mask.
QList<PermissionGroup> permissionCatalogForRole(int role);
Permissions maxPermissionMaskForRole(int role);
