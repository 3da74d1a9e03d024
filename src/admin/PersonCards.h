// Cards for people who are or were in the room, and the sheet that opens from a card.
#pragma once

#include "admin/PanelNeeds.h"
#include "ui/CardContent.h"

// Shows name, role and country, and below them the codes of account and network.
CardContent personCard(const Translations &texts, const OnlineUser &user);
void addCodes(CardContent &card, const OnlineUser &user);

// Opens a sheet about this person. It offers bans only for a device or a network that the service knows.
struct BanTexts {
    QString device, deviceHint = {}, ip = {}, ipHint = {};
};
Task<std::optional<BanKind>> chooseBan(const Ui &ui, CardContent who, OnlineUser user, BanTexts texts);
