import QtQuick
import Tavu.Ui

// One thing to choose in a sheet: an icon, what it does, and where needed a smaller line about it.
Pressable {
    id: entry

    property string hint
    property color color: Theme.themeTextColor

    width: parent ? parent.width : implicitWidth
    implicitHeight: Math.max(52, implicitContentHeight + topPadding + bottomPadding)
    horizontalPadding: 12
    verticalPadding: 10
    shrink: 0.99

    contentItem: Item {
        implicitHeight: texts.height

        AppIcon {
            id: mark

            anchors.left: parent.left
            anchors.verticalCenter: parent.verticalCenter
            icon: entry.icon.name
            size: 24
            color: entry.color
        }
        Column {
            id: texts

            anchors.left: mark.right
            anchors.leftMargin: 16
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            spacing: 2

            AppText {
                width: parent.width
                text: entry.text
                look: Theme.bodyLarge
                color: entry.color
            }
            AppText {
                width: parent.width
                visible: text !== ""
                text: entry.hint
                look: Theme.labelSmall
                color: Theme.adaptiveGreyTextColor
                maximumLineCount: 2
            }
        }
    }
    background: Rectangle {
        radius: Theme.radius
        color: Theme.tint(entry.color, entry.down ? 0.12 : entry.hovered ? 0.06 : 0)
        Behavior on color { ColorAnimation { duration: 100 } }
    }
}
