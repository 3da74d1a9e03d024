// The ways to showcases of gifts. It opens the doors
//     "gift_showcase"    no values: the user's own
//     "member_showcase"  identity, name: a member's
#pragma once

#include "gifts/GiftCatalog.h"
#include "gifts/GiftShowcase.h"
#include "room/RoomController.h"

class ShowcaseDoors
{
public:
    ShowcaseDoors(const GiftNeeds &needs, GiftCatalog &catalog, GiftShowcases &showcases, Redemption &redemption, RoomController &room);

private:
    Task<> openOwnGiftShowcase();
    Task<> showGiftShowcaseSheet(GiftShowcases::Person person);

    const GiftNeeds m_needs;
    GiftShowcases &m_showcases;
    Redemption &m_redemption;
    RoomController &m_room;
    Scope m_panel;
};
