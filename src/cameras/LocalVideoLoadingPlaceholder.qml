import QtQuick
import Tavu.Ui

// Shown in place of the user's own picture until his camera runs.
Rectangle {
    width: 120
    height: 160
    radius: 12
    color: "#000000"
    border.color: "#4DFFFFFF"

    Column {
        anchors.centerIn: parent
        width: parent.width - 16
        spacing: 8

        BusyIndicator {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 24
            height: 24
            color: "#FFFFFF"
        }
        AppText {
            width: parent.width
            text: Tr.t("room.camera.loading")
            color: "#B3FFFFFF"
            font.pixelSize: 10
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
