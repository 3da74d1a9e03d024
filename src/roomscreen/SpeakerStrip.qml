import QtQuick
import Tavu.Room
import Tavu.RoomScreen
import Tavu.Ui

// Shows who speaks and for how long he still may, or how many people speak together.
Row {
    id: strip

    required property roomTheme look
    property real maximumWidth

    visible: StageBar.text !== ""
    spacing: 8

    Rectangle {
        anchors.verticalCenter: parent.verticalCenter
        visible: StageBar.isTurn
        width: 24
        height: 24
        radius: 12
        color: "#FFFFFF"

        AppIcon {
            anchors.centerIn: parent
            icon: !StageBar.isHeard ? "mic-off" : StageBar.timeLeft ? "mic" : "all-inclusive"
            size: 16
            color: !StageBar.isHeard ? "#F57C00" : StageBar.timeLeft ? "#388E3C" : "#2196F3"
        }
    }
    AppText {
        anchors.verticalCenter: parent.verticalCenter
        width: Math.min(implicitWidth, strip.maximumWidth - 100) // without the icon and the time
        text: StageBar.text
        color: strip.look.appBarTextColor
        font.pixelSize: StageBar.isTurn ? 13 : 14
        font.weight: StageBar.isTurn ? Font.Bold : Font.Medium
        elide: Text.ElideRight
        maximumLineCount: 1
    }
    Rectangle {
        anchors.verticalCenter: parent.verticalCenter
        visible: StageBar.timeLeft !== ""
        width: 52
        height: 22
        radius: 11
        color: StageBar.timeColor
        Behavior on color { ColorAnimation { duration: 200 } }

        AppText {
            anchors.centerIn: parent
            text: StageBar.timeLeft
            color: "#FFFFFF"
            font.pixelSize: 12
            font.weight: Font.Bold
        }
    }
}
