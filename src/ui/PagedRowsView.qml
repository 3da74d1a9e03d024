import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// A list that comes in pages. Below the entries stands a button for more of them, what went wrong, or that there are
// none. Its delegate has `required property var entry`. All such lists belong to showcases, and so do its texts.
ListView {
    id: list

    required property PagedRows rows
    property string emptyIcon: "inbox"
    property string emptyText

    model: rows
    spacing: 8
    clip: true
    cacheBuffer: 200
    boundsBehavior: Flickable.StopAtBounds
    pixelAligned: true
    keyNavigationEnabled: false // it would move the focus without showing where it is
    T.ScrollBar.vertical: AppScrollBar {}
    Component.onCompleted: rows.loadOnce()

    footer: Item {
        width: list.width
        height: list.rows.count === 0 ? 160 : more.visible ? 60 : 0

        StatePanel {
            anchors.fill: parent
            visible: list.rows.count === 0
            loading: list.rows.isLoading
            icon: list.rows.hasFailed ? "error-outline" : list.emptyIcon
            text: loading ? "" : list.rows.hasFailed ? Tr.t("gifts.showcase.load_failed") : list.emptyText
            hasAction: list.rows.hasFailed
            onAction: list.rows.reload()
        }
        AppButton {
            id: more

            anchors.centerIn: parent
            visible: list.rows.count > 0 && (list.rows.hasMore || list.rows.hasFailed || list.rows.isLoading)
            kind: AppButton.Plain
            busy: list.rows.isLoading
            icon.name: list.rows.hasFailed ? "refresh" : "expand-more"
            text: list.rows.hasFailed ? Tr.t("gifts.showcase.retry") : Tr.t("gifts.showcase.gift_log_load_more")
            onClicked: list.rows.hasMore ? list.rows.loadMore() : list.rows.reload()
        }
    }
}
