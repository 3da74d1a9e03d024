// What each tab of the control panel is given.
//
// The user may leave the room while the panel fades out, which deletes the room's parts. So reach them through these
// references each time, and never keep a pointer to one.
#pragma once

#include "admin/AdminDashboardStore.h"
#include "admin/RoomAssistant.h"
#include "admin/RoomChanges.h"
#include "admin/RoomSongs.h"

struct PanelNeeds {
    const Ui &ui;
    ServiceApi &api;
    RoomController &room;
    const Stay<PanelActions> &actions; // requests that go on when the panel closes
    const Stay<RoomChanges> &changes;  // as do these three
    const Stay<RoomSongs> &songs;
    const Stay<RoomAssistant> &assistant;
    AdminDashboardStore &dashboard;    // see DashboardSection
    const UnsavedForms unsaved;
};
