import QtQuick
import Tavu.Ui

// The heading above a tab's list: its title and the number of entries. Buttons for the whole list stand at its end.
Item {
    id: header

    required property string icon
    required property color accent
    required property string title
    required property string count
    default property alias actions: row.data

    implicitHeight: 52

    TintedIconTile {
        id: mark

        anchors.left: parent.left
        anchors.leftMargin: 20
        anchors.verticalCenter: parent.verticalCenter
        accent: header.accent
        icon: header.icon
        side: 36
    }
    AppText {
        id: label

        anchors.left: mark.right
        anchors.leftMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        width: Math.min(Math.ceil(implicitWidth), header.width - mark.width - chip.width - row.width - 60)
        text: header.title
        look: Theme.titleMedium
        maximumLineCount: 1
    }
    Chip {
        id: chip

        anchors.left: label.right
        anchors.leftMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        text: header.count
        accent: header.accent
    }
    Row {
        id: row

        anchors.right: parent.right
        anchors.rightMargin: 16
        anchors.verticalCenter: parent.verticalCenter
    }
}
