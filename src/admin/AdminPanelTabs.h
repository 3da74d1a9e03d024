// The control panel's tabs, in the order in which it lists them. All stand in one table, in AdminPanelTabs.cpp; one
// without a view isn't shown yet.
//
// To add one, complete its row:
//   - `make` gives the tab's own object, a QObject with QML_ELEMENT and QML_UNCREATABLE. It is made with PanelNeeds when the
//     user opens the tab, and goes when he leaves it or closes the panel. What must not end then (a save, an upload) runs in
//     the room's session: as one of PanelActions, or in needs.room.session().flows().
//   - `view` names a view of this folder, without ".qml". It fills the place below the panel's header and is given that
//     object: `required property Bans tab`.
// What the tab shows of the dashboard's reply it reads as a DashboardSection; DashboardFrame.qml is the frame for it, and
// TabFrame.qml that of anything else that loads. Lists are a CardList (ui/CardRows.h) in a CardListView. After a change that
// others' tabs show, needs.dashboard.fetchAdminDashboard() loads all of them anew; PanelActions does so by itself. What a
// dialog of the tab shows and changes is a DialogState.
#pragma once

#include "admin/PanelNeeds.h"

struct AdminPanelTab {
    QString id; // its name is the text "admin.tab_<id>"
    QString icon;
    QColor color;
    Permissions opensWith; // any of them
    QString view = {};
    std::function<std::unique_ptr<QObject>(const PanelNeeds &)> make = {};
};

const QList<AdminPanelTab> &adminPanelTabs();

// Those that the user may open now.
QList<AdminPanelTab> visibleAdminTabs(const LocalUser &user);
