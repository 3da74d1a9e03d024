import QtQuick
import Tavu.Services
import Tavu.Ui

// The service's announcement to all users in one line. Hidden when there is none.
Rectangle {
    id: line

    readonly property color ink: Theme.isDarkTheme ? "#FFFFFF" : "#000000"

    implicitHeight: visible ? 20 : 0
    height: implicitHeight
    visible: AppSettingsService.announcementEnabled && AppSettingsService.announcement !== ""
    color: Theme.isDarkTheme ? "#40000000" : "#99FFFFFF"
    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true

    AppIcon {
        id: mark

        anchors.right: parent.right
        anchors.rightMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        icon: "campaign"
        size: 14
        color: Theme.primaryColor
    }
    MarqueeLine {
        anchors.left: parent.left
        anchors.leftMargin: 10
        anchors.right: mark.left
        anchors.rightMargin: 6
        height: parent.height
        text: AppSettingsService.announcement
        look: Theme.labelMedium
        color: Theme.tint(line.ink, Theme.isDarkTheme ? 0.85 : 0.75)
        onClicked: ExternalLinks.openExternalUrl(AppSettingsService.announcementUrl)
    }
    HoverHandler {
        enabled: AppSettingsService.announcementUrl !== ""
        cursorShape: Qt.PointingHandCursor
    }
}
