// The names of the roles (see base/Roles.h). Theme::roleColor gives their colours.
#pragma once

#include "base/Translations.h"

QString roleLabel(const Translations &texts, int role);
