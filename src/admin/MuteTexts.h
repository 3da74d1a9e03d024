// How mutes, and the time that they last, are called.
#pragma once

#include "base/Enumerations.h"
#include "base/Translations.h"

QString muteTypeLabel(const Translations &texts, MuteType type);
QString muteTypeDescription(const Translations &texts, MuteType type);
QColor muteTypeColor(MuteType type);
QString muteTypeIcon(MuteType type);
QString muteTypeEmoji(MuteType type);
QString muteTypeText(const Translations &texts, MuteType type); // emoji and label

QString durationLabel(const Translations &texts, int minutes);

// What staff can choose from, as EntryMenu shows it. The id is the number of minutes, and 0 for ever.
QVariantList muteDurationOptions(const Translations &texts);
