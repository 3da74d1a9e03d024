import QtQuick
import Tavu.Admin
import Tavu.Ui

DashboardFrame {
    id: view

    required property ActionReports tab

    section: view.tab

    ListHeader {
        id: header

        width: parent.width
        icon: "assignment"
        accent: "#3F51B5"
        title: Tr.t("admin.reports_title")
        count: Tr.t("admin.reports_action_count", {count: view.tab.rows.count})

        IconButton {
            visible: view.tab.mayDelete
            enabled: view.tab.rows.count > 0
            icon.name: "delete-sweep"
            text: Tr.t("admin.delete_all_reports")
            color: Theme.dangerTextColor
            onClicked: view.tab.deleteAllReports()
        }
    }
    CardListView {
        anchors.fill: parent
        anchors.topMargin: header.height
        rows: view.tab.rows
        emptyIcon: "assignment"
        emptyText: Tr.t("admin.no_reports")
        onRefresh: view.tab.reload()
    }
}
