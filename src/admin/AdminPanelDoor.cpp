/*
 * Offers the opener "admin_panel" to the user interface and shows the control panel when it is
 * used. The panel is made anew each time, while the actions, changes, songs and assistant belong
 * to the door, which lends them to each panel. Each of these four is given a function that builds
 * its object from a room session.
 */
#include "AdminPanelDoor.h"

#include "admin/AdminPanel.h"

AdminPanelDoor::AdminPanelDoor(const Ui &ui, ServiceApi &api, RoomController &room, FilePicker &files)
    : m_ui(ui), m_api(api), m_room(room),
      m_actions(room, [&ui, &api](RoomSession &session) { return std::make_unique<PanelActions>(ui, api, session); }),
      m_changes(room,
                [this, &files](RoomSession &session) {
                    // Reads *m_actions when the function runs, not when the door is built, as the
                    // lambda captures `this`.
                    return std::make_unique<RoomChanges>(m_ui, m_room, session, *m_actions, files, m_unsaved);
                }),
      m_songs(room,
              [this, &files](RoomSession &session) {
                  return std::make_unique<RoomSongs>(m_ui, *m_actions, session.floor(), files);
              }),
      m_assistant(room, [this](RoomSession &) { return std::make_unique<RoomAssistant>(m_ui, *m_actions, m_unsaved); })
{
    const auto mayOpen = [this](const QVariantMap &) {
        // Passed on as a function, so the right is looked up at each call and not fixed when the
        // door is built.
        return m_room.localUser()->hasPermissionBit(Permission::CanAccessDashboard);
    };
    ui.openers.offer(
        "admin_panel",
        {.icon = "admin-panel-settings", .color = 0x1976D2, .text = "room.admin_tools.admin_panel", .isOpen = mayOpen},
        [this](const QVariantMap &) { m_room.session().flows().run(openAdminControlPanel()); });
}

Task<> AdminPanelDoor::openAdminControlPanel()
{
    auto panel =
        std::make_unique<AdminPanel>(m_ui, m_api, m_room, m_actions, m_changes, m_songs, m_assistant, m_unsaved);
    // The dialog takes over the panel, and this flow goes on only when show() has finished.
    co_await DialogState::show(m_ui, "AdminControlPanel", "panel", std::move(panel));
}
