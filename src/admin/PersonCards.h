// Whoever is or was in the room, on a card of the control panel, and what can be done with him from there.
#pragma once

#include "admin/PanelNeeds.h"
#include "ui/CardContent.h"

// Name, role and country; and the codes, which come last
CardContent personCard(const Translations &texts, const OnlineUser &user);
void addCodes(CardContent &card, const OnlineUser &user);

// Opens a sheet about him with the bans that can be given: only for a device or a network that the service knows.
struct BanTexts {
    QString device, deviceHint = {}, ip = {}, ipHint = {};
};
Task<std::optional<BanKind>> chooseBan(const Ui &ui, CardContent who, OnlineUser user, BanTexts texts);
