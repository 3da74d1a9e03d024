// What each tab of the control panel is made with.
//
// A stay in the room can end while the panel fades out, so the room's parts are reached through these, and not kept.
#pragma once

#include "admin/AdminDashboardStore.h"
#include "admin/RoomAssistant.h"
#include "admin/RoomChanges.h"
#include "admin/RoomSongs.h"

struct PanelNeeds {
    const Ui &ui;
    ServiceApi &api;
    RoomController &room;
    const Stay<PanelActions> &actions; // what is asked of the service, and goes on without the panel
    const Stay<RoomChanges> &changes;  // and so do these three
    const Stay<RoomSongs> &songs;
    const Stay<RoomAssistant> &assistant;
    AdminDashboardStore &dashboard;    // see DashboardSection
};
