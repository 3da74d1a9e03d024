import QtQuick
import Tavu.Room
import Tavu.Ui

// The room's name, and how many people are in it.
Rectangle {
    id: header

    required property int peopleCount
    readonly property roomTheme look: RoomController.chatTemplate.effectiveRoomTheme
    readonly property color barColor: look.participantsBarColor
    readonly property color textColor: look.participantsBarTextColor

    implicitHeight: 59 // the same height as the bars beside it
    gradient: Gradient {
        GradientStop { position: 0; color: header.barColor }
        GradientStop { position: 1; color: Theme.tint(header.barColor, 0.8) }
    }

    SoftShadow { anchors.fill: parent; radius: 0; blur: 4; drop: 2; color: Theme.tint(header.barColor, 0.3) }
    AppText {
        anchors.left: parent.left
        anchors.leftMargin: 16
        anchors.right: count.left
        anchors.rightMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        text: RoomController.roomName
        font.weight: Font.Bold
        color: header.textColor
        maximumLineCount: 1
    }
    Rectangle {
        id: count

        anchors.right: parent.right
        anchors.rightMargin: 16
        anchors.verticalCenter: parent.verticalCenter
        width: number.implicitWidth + 24
        height: number.implicitHeight + 8
        radius: 12
        color: Theme.tint(header.textColor, 0.25)
        border.color: Theme.tint(header.textColor, 0.3)

        AppText {
            id: number

            anchors.centerIn: parent
            text: header.peopleCount
            font.weight: Font.Bold
            color: header.textColor
        }
    }
}
