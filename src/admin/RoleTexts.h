// The names of the roles. RoomRoles explains the codes, and Theme::roleColor gives their colours.
#pragma once

#include "base/Translations.h"

QString roleLabel(const Translations &texts, int role);
