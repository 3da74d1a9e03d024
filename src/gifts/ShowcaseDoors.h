// Opens gift showcases, through the doors
//     "gift_showcase"    the user's own; no values
//     "member_showcase"  a member's; its value is his identity
#pragma once

#include "gifts/GiftCatalog.h"
#include "gifts/GiftShowcase.h"
#include "room/RoomController.h"

class ShowcaseDoors
{
public:
    ShowcaseDoors(const GiftNeeds &needs, GiftCatalog &catalog, GiftShowcases &showcases, Redemption &redemption,
                  RoomController &room);

private:
    Task<> openOwnGiftShowcase();
    Task<> showGiftShowcaseSheet(GiftShowcases::Person person);

    const GiftNeeds m_needs;
    GiftShowcases &m_showcases;
    Redemption &m_redemption;
    RoomController &m_room;
    Scope m_panel;
};
