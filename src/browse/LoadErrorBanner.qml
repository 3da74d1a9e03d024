import QtQuick
import Tavu.Browse
import Tavu.Ui

// Stands above a list of rooms that is out of date, and tells why it couldn't be loaded anew.
Rectangle {
    id: banner

    readonly property roomListError error: RoomListTabs.loadError
    readonly property color accent: error.isRateLimited ? "#FB8C00" : "#607D8B"

    implicitHeight: Math.max(texts.height, retry.height) + 16
    radius: 14
    color: Theme.blend(Theme.themePageBackgroundColor, accent, Theme.isDarkTheme ? 0.2 : 0.1)

    AppIcon {
        id: icon

        anchors.left: parent.left
        anchors.leftMargin: 16
        anchors.verticalCenter: parent.verticalCenter
        icon: banner.error.isRateLimited ? "hourglass-top" : "wifi-off"
        size: 20
        color: banner.accent
    }
    Column {
        id: texts

        anchors.left: icon.right
        anchors.right: retry.left
        anchors.leftMargin: 12
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter

        AppText {
            width: parent.width
            text: Tr.t(banner.error.titleKey)
            look: Theme.titleSmall
            font.pixelSize: 13
        }
        AppText {
            width: parent.width
            text: Tr.t(banner.error.hintKey)
            look: Theme.labelSmall
        }
    }
    AppButton {
        id: retry

        anchors.right: parent.right
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        kind: AppButton.Plain
        text: Tr.t(banner.error.isRateLimited ? "rooms.retry_after_wait" : "rooms.retry")
        onClicked: RoomListTabs.retryLoad()
    }
}
