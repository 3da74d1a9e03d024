import QtQuick
import Tavu.Ui

// An action of a panel as a row of its own, which leads somewhere else.
Pressable {
    id: row

    required property color accent

    implicitWidth: 260
    implicitHeight: Math.max(mark.height, label.implicitHeight) + 16
    radius: 12
    opacity: enabled ? 1 : 0.45

    background: Rectangle {
        radius: 12
        color: Theme.blend(Theme.isDarkTheme ? "#1E2430" : "#FFFFFF", row.accent, row.down ? 0.16 : row.hovered ? 0.08 : 0)
    }
    TintedIconTile {
        id: mark

        anchors.left: parent.left
        anchors.leftMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        accent: row.accent
        icon: row.icon.name
        side: 42
        iconSize: 23
    }
    AppText {
        id: label

        anchors.left: mark.right
        anchors.leftMargin: 12
        anchors.right: chevron.left
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        text: row.text
        font.pixelSize: 15
        font.weight: Font.Bold
        maximumLineCount: 2
    }
    AppIcon {
        id: chevron

        anchors.right: parent.right
        anchors.rightMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        icon: "chevron-right"
        size: 20
        color: Theme.isDarkTheme ? "#8B919C" : "#6B7280"
    }
}
