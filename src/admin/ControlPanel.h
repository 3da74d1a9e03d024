// The way into the room's control panel, for staff.
#pragma once

#include "admin/PanelActions.h"
#include "room/Stay.h"

class ControlPanel
{
public:
    ControlPanel(const Ui &ui, ServiceApi &api, RoomController &room);

private:
    Task<> openAdminControlPanel();

    const Ui &m_ui;
    ServiceApi &m_api;
    RoomController &m_room;
    const Stay<PanelActions> m_actions;
};
