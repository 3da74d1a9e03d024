import QtQuick
import Tavu.Room
import Tavu.Ui

// The room that was entered: its name, and the way out.
Page {
    id: page

    function back() {
        RoomController.exitRoom()
        Navigator.pop()
    }

    AppBar {
        id: bar

        width: parent.width
        title: RoomController.roomName
        back: true
        onBackClicked: page.back()
    }
    StatePanel {
        anchors.top: bar.bottom
        anchors.bottom: parent.bottom
        width: parent.width
        icon: "headset"
        title: RoomController.roomName
    }
}
