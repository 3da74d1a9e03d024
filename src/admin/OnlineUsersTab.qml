import QtQuick
import Tavu.Admin
import Tavu.Ui

DashboardFrame {
    id: view

    required property OnlineUsers tab

    section: view.tab

    ListHeader {
        id: header

        width: parent.width
        icon: "people-alt"
        accent: Theme.successColor
        title: Tr.t("admin.online_now")
        count: view.tab.rows.count
    }
    CardListView {
        anchors.fill: parent
        anchors.topMargin: header.height
        rows: view.tab.rows
        emptyIcon: "person-off"
        emptyText: Tr.t("admin.online_empty")
        onRefresh: view.tab.reload()
    }
}
