import QtQuick
import Tavu.Admin

DashboardFrame {
    id: view

    required property Bans tab

    section: view.tab

    CardPages {
        anchors.fill: parent
        pages: view.tab.pages
        onRefresh: view.tab.reload()
    }
}
