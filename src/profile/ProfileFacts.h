// What a profile says, as its views show it.
#pragma once

#include "services/UserProfile.h"
#include "ui/Ui.h"

// {title, value, icon, colors, hasDarkText}: one detail each, large on a card of its own. Without colours it has the
// room's.
QVariantList buildProfileFieldCards(const Ui &ui, const UserProfile &profile);

// {text, value, color, picture, entrance}: counts, each with a picture that gets finer as it grows.
QVariantList profileStats(const Ui &ui, const ServiceAddresses &addresses, const UserProfile &profile);

// {name, icon, color, address}: his accounts elsewhere, as far as they are web pages.
QVariantList socialLinks(const UserProfile &profile);

int ageInYears(QDate birth, QDate today);

// Long names are written smaller, and so are Arabic ones.
int profileNameFontSize(const QString &name);
int moodFontSize(const QString &mood);

// Whether whoever is called so reads from right to left.
bool isMostlyArabic(const QString &name);
