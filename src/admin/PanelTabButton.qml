import QtQuick
import Tavu.Ui

// A tab in the control panel's list.
Pressable {
    id: button

    required property color accent

    implicitHeight: 56
    shrink: 0.99
    ringGap: -2

    background: Rectangle {
        radius: Theme.radius
        color: Theme.blend(Theme.themeForegroundColor, button.accent, button.down ? 0.14 : button.hovered ? 0.07 : 0)
        border.color: Theme.tint(Theme.themedBorderColor, Theme.isDarkTheme ? 0.5 : 1)
    }
    TintedIconTile {
        id: mark

        anchors.left: parent.left
        anchors.leftMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        accent: button.accent
        icon: button.icon.name
        side: 34
    }
    AppText {
        anchors.left: mark.right
        anchors.leftMargin: 12
        anchors.right: chevron.left
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        text: button.text
        look: Theme.titleSmall
        maximumLineCount: 2
    }
    AppIcon {
        id: chevron

        anchors.right: parent.right
        anchors.rightMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        icon: "chevron-right"
        size: 20
        color: Theme.secondaryGrey
    }
}
