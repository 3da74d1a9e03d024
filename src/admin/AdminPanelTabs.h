// The control panel's tabs, in the order in which it lists them. All of them stand in the table in AdminPanelTabs.cpp.
//
// To add a tab, add its row:
//   - `make` creates the tab's object, a QObject with QML_ELEMENT and QML_UNCREATABLE. It is created when the user
//     opens the tab, and deleted when he leaves the tab or closes the panel. Whatever must not be cut off then, such as
//     a save or an upload, has to run in the room's session: in PanelActions, or in needs.room.session().flows().
//   - `view` names a view of this folder, without ".qml". It fills the space below the panel's header and is given the
//     tab's object: `required property Bans tab`.
// A tab that shows a part of the dashboard's reply derives from DashboardSection; DashboardFrame.qml is its frame.
// TabFrame.qml is the frame of everything else that is loaded. Lists are a CardList (ui/CardRows.h) in a CardListView.
// After a change that other tabs show, too, call needs.dashboard.fetchAdminDashboard(), which loads all of them anew;
// PanelActions does so by itself. What a dialog of the tab shows and changes is a DialogState.
#pragma once

#include "admin/PanelNeeds.h"

struct AdminPanelTab {
    QString id; // the tab's name is the text "admin.tab_<id>"
    QString icon;
    QColor color;
    Permissions opensWith; // the user needs one of these rights to open the tab
    QString view = {};
    std::function<std::unique_ptr<QObject>(const PanelNeeds &)> make = {};
};

// The tabs that the user has the right to open now.
QList<AdminPanelTab> visibleAdminTabs(const LocalUser &user);
