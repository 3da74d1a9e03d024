import QtQuick
import Tavu.Ui

// A badge for settings that only premium rooms have.
Rectangle {
    id: badge

    required property string text
    readonly property color ink: Theme.isDarkTheme ? "#FFD54F" : "#8D5A00"

    implicitWidth: Math.ceil(label.implicitWidth) + 46
    implicitHeight: label.height + 12
    radius: 8
    color: Theme.isDarkTheme ? Theme.tint(ink, 0.12) : "#FFF8E1"
    border.color: Theme.isDarkTheme ? Theme.tint(ink, 0.4) : "#FFE082"

    AppIcon {
        anchors.left: parent.left
        anchors.leftMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        icon: "workspace-premium"
        size: 18
        color: badge.ink
    }
    AppText {
        id: label

        anchors.left: parent.left
        anchors.leftMargin: 34
        anchors.verticalCenter: parent.verticalCenter
        width: badge.width - 46
        text: badge.text
        font.pixelSize: 12
        font.weight: Font.DemiBold
        color: badge.ink
    }
}
