// What each tab of the control panel is made with.
//
// A stay in the room can end while the panel fades out, so the room's parts are reached through these, and not kept.
#pragma once

#include "admin/AdminDashboardStore.h"

struct PanelNeeds {
    const Ui &ui;
    ServiceApi &api;
    RoomController &room;
    const Stay<PanelActions> &actions; // what is asked of the service, and goes on without the panel
    AdminDashboardStore &dashboard;    // see DashboardSection
};
