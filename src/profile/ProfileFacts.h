// Prepares a profile's data for its views.
#pragma once

#include "services/UserProfile.h"
#include "ui/Ui.h"

// One card for each detail: {title, value, icon, colors, hasDarkText}. Without `colors` the card has those of the room.
QVariantList buildProfileFieldCards(const Ui &ui, const UserProfile &profile);

// What the service has counted: {text, value, color, picture, entrance}. The higher the count, the finer its picture;
// with bans it is the other way round.
QVariantList profileStats(const Ui &ui, const ServiceAddresses &addresses, const UserProfile &profile);

// The member's accounts elsewhere: {name, icon, color, address}. Texts that don't lead to a web page are left out.
QVariantList socialLinks(const UserProfile &profile);

int ageInYears(QDate birth, QDate today);

// Long names and Arabic ones get a smaller font.
int profileNameFontSize(const QString &name);
int moodFontSize(const QString &mood);

// Whether its owner's profile is laid out from right to left: more than a third of the name's characters are Arabic.
bool isMostlyArabic(const QString &name);
