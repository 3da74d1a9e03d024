// Texts, colours and icons for the kinds of mutes, and texts for their duration.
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

// The durations among which staff choose, as entries for EntryMenu. The id is the number of
// minutes; 0 means without an end.
QVariantList muteDurationOptions(const Translations &texts);
