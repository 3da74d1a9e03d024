import QtQuick
import Tavu.Ui

// The title of a group of entries that are hidden until the user clicks on it.
Pressable {
    id: header

    required property color accent
    required property bool isOpen

    implicitHeight: 52
    radius: 14
    Accessible.checkable: true
    Accessible.checked: isOpen
    background: Rectangle {
        radius: 14
        color: Theme.blend(Theme.isDarkTheme ? "#1E2430" : "#FFFFFF", header.accent,
                           header.down ? 0.16 : header.hovered || header.isOpen ? 0.08 : 0)
        border.color: Theme.isDarkTheme ? "#52B8BCC6" : "#66B8BCC6"
    }

    TintedIconTile {
        id: mark

        anchors.left: parent.left
        anchors.leftMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        accent: header.accent
        icon: header.icon.name
        side: 34
    }
    AppText {
        anchors.left: mark.right
        anchors.right: chevron.left
        anchors.margins: 10
        anchors.verticalCenter: parent.verticalCenter
        text: header.text
        font.weight: Font.Bold
        maximumLineCount: 2
    }
    AppIcon {
        id: chevron

        anchors.right: parent.right
        anchors.rightMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        icon: header.isOpen ? "expand-less" : "expand-more"
        size: 20
        color: Theme.secondaryTextColor
    }
}
