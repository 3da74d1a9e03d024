import QtQuick
import Tavu.Browse
import Tavu.Ui

// The numbers of rooms and of people in them.
Rectangle {
    id: counts

    required property string rooms
    required property string online
    required property bool selected
    required property color accent
    required property color textColor

    implicitWidth: row.width + 20
    implicitHeight: 24
    radius: 12
    color: Theme.isDarkTheme ? Theme.tint("#FFFFFF", selected ? 0.12 : 0.05) : Theme.tint("#FFFFFF", selected ? 0.95 : 0.6)
    border.width: selected ? 1 : 0
    border.color: Theme.tint(accent, 0.32)

    Row {
        id: row

        anchors.centerIn: parent
        spacing: 5

        RoomsPicture {
            anchors.verticalCenter: parent.verticalCenter
            color: counts.textColor
        }
        AnimatedCount {
            anchors.verticalCenter: parent.verticalCenter
            text: counts.rooms
            color: counts.textColor
        }
        Rectangle {
            anchors.verticalCenter: parent.verticalCenter
            width: 1
            height: 14
            color: Theme.tint(counts.textColor, 0.25)
        }
        Rectangle {
            anchors.verticalCenter: parent.verticalCenter
            width: 7
            height: 7
            radius: 4
            color: "#43A047"
        }
        AnimatedCount {
            anchors.verticalCenter: parent.verticalCenter
            text: counts.online
            color: Theme.isDarkTheme ? "#81C784" : "#2E7D32"
        }
    }
}
