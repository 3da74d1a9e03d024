// The names of the roles, and the colours in which staff see them. RoomRoles explains the codes.
#pragma once

#include "base/Translations.h"

#include <QColor>

QString roleLabel(const Translations &texts, int role);
QColor staffRoleColor(int role);
