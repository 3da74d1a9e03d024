import QtQuick
import Tavu.Admin
import Tavu.Ui

Item {
    id: view

    required property ActivityLog tab

    ListHeader {
        id: header

        width: parent.width
        visible: view.tab.isKnown
        icon: "history"
        accent: "#9C27B0"
        title: Tr.t("admin.activity_log_title")
        count: Tr.t("admin.activity_log_count", {count: view.tab.total})

        AppButton {
            visible: view.tab.mayClear
            enabled: view.tab.total > 0
            kind: AppButton.Plain
            danger: true
            icon.name: "delete-sweep"
            text: Tr.t("admin.clear_log")
            onClicked: view.tab.clearActivityLog()
        }
    }
    // Another page takes the place of the one that is shown only when it is there.
    TabFrame {
        anchors.fill: parent
        anchors.topMargin: header.visible ? header.height : 0
        anchors.bottomMargin: pager.visible ? pager.height : 0
        isKnown: view.tab.isKnown && !view.tab.isLoading
        isLoading: view.tab.isLoading
        errorText: view.tab.errorText
        onRetry: view.tab.loadActivityLogPage(Math.max(1, view.tab.page))

        CardListView {
            anchors.fill: parent
            rows: view.tab.rows
            emptyIcon: "history"
            emptyText: Tr.t("admin.no_logs")
            onRefresh: view.tab.loadActivityLogPage(Math.max(1, view.tab.page))
        }
    }
    Rectangle {
        id: pager

        anchors.bottom: parent.bottom
        width: parent.width
        height: 52
        visible: view.tab.pageCount > 1
        color: Theme.panelBackgroundColor

        AppButton {
            anchors.left: parent.left
            anchors.leftMargin: 16
            anchors.verticalCenter: parent.verticalCenter
            implicitHeight: 36
            enabled: view.tab.page > 1 && !view.tab.isLoading
            kind: AppButton.Outlined
            icon.name: "navigate-before"
            text: Tr.t("admin.prev_page")
            onClicked: view.tab.loadActivityLogPage(view.tab.page - 1)
        }
        AppText {
            anchors.centerIn: parent
            text: `${view.tab.page} / ${view.tab.pageCount}`
            look: Theme.labelMedium
            color: Theme.secondaryTextColor
        }
        AppButton {
            anchors.right: parent.right
            anchors.rightMargin: 16
            anchors.verticalCenter: parent.verticalCenter
            implicitHeight: 36
            enabled: view.tab.page < view.tab.pageCount && !view.tab.isLoading
            kind: AppButton.Outlined
            icon.name: "navigate-next"
            text: Tr.t("admin.next_page")
            onClicked: view.tab.loadActivityLogPage(view.tab.page + 1)
        }
    }
}
