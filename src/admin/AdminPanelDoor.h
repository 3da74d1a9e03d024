// Opens the room's control panel (AdminPanel) for its staff.
#pragma once

#include "admin/RoomAssistant.h"
#include "admin/RoomChanges.h"
#include "admin/RoomSongs.h"
#include "room/Stay.h"

class AdminPanelDoor
{
public:
    AdminPanelDoor(const Ui &ui, ServiceApi &api, RoomController &room, FilePicker &files);

private:
    Task<> openAdminControlPanel();

    const Ui &m_ui;
    ServiceApi &m_api;
    RoomController &m_room;
    const UnsavedForms m_unsaved; // these two must stand above those that use them
    const Stay<PanelActions> m_actions;
    const Stay<RoomChanges> m_changes;
    const Stay<RoomSongs> m_songs;
    const Stay<RoomAssistant> m_assistant;
};
