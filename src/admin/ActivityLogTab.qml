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
    // The present page stays in sight until the next one is loaded.
    TabFrame {
        anchors.fill: parent
        anchors.topMargin: header.visible ? header.height : 0
        anchors.bottomMargin: pager.visible ? pager.height : 0
        isKnown: view.tab.isKnown && !view.tab.isLoading
        isLoading: view.tab.isLoading
        errorText: view.tab.errorText
        onRetry: view.tab.retry()

        CardListView {
            anchors.fill: parent
            rows: view.tab.rows
            emptyIcon: "history"
            emptyText: Tr.t("admin.no_logs")
            onRefresh: view.tab.loadActivityLogPage(Math.max(1, view.tab.page))
        }
    }
    // Agreed: the buttons keep their places in every language.
    Item {
        id: pager

        anchors.bottom: parent.bottom
        width: parent.width
        height: 56
        visible: view.tab.pageCount > 1
        LayoutMirroring.enabled: false
        LayoutMirroring.childrenInherit: true

        component PageButton: AppButton {
            required property int page // the page that a click opens

            anchors.verticalCenter: parent.verticalCenter
            implicitHeight: 36
            enabled: page >= 1 && page <= view.tab.pageCount && !view.tab.isLoading
            kind: AppButton.Outlined
            icon.name: "navigate-before" // points the other way in the button at the right, which is mirrored
            onClicked: view.tab.loadActivityLogPage(page)
        }

        PageButton {
            x: 20
            page: view.tab.page - 1
            text: Tr.t("admin.prev_page")
        }
        AppText {
            anchors.centerIn: parent
            text: `${view.tab.page} / ${view.tab.pageCount}`
            look: Theme.labelMedium
            color: Theme.secondaryTextColor
        }
        PageButton {
            x: parent.width - width - 20
            page: view.tab.page + 1
            text: Tr.t("admin.next_page")
            LayoutMirroring.enabled: true
            LayoutMirroring.childrenInherit: true
        }
    }
}
