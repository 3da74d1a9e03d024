// How roles are called, and the colours by which staff know them. For the codes see RoomRoles.
#pragma once

#include "base/Translations.h"

#include <QColor>

QString roleLabel(const Translations &texts, int role);
QColor staffRoleColor(int role);
