import QtQuick
import Tavu.Ui

// A card with a coloured icon, a title or text, and at its end a control such as a switch or a field.
Rectangle {
    id: card

    required property string icon
    required property color accent
    default property alias body: column.data
    property alias end: corner.data

    implicitHeight: Math.max(mark.height, column.height, corner.childrenRect.height) + 24
    radius: Theme.radius
    color: Theme.themeForegroundColor
    border.color: Theme.tint(Theme.themedBorderColor, Theme.isDarkTheme ? 0.5 : 1)

    TintedIconTile {
        id: mark

        anchors.left: parent.left
        anchors.leftMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        accent: card.accent
        icon: card.icon
        side: 44
    }
    Column {
        id: column

        anchors.left: mark.right
        anchors.leftMargin: 14
        anchors.right: corner.left
        anchors.rightMargin: corner.width > 0 ? 8 : 0
        anchors.verticalCenter: parent.verticalCenter
        spacing: 2
    }
    Item {
        id: corner

        anchors.right: parent.right
        anchors.rightMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        width: childrenRect.width
        height: childrenRect.height
    }
}
