import QtQuick
import Tavu.Browse
import Tavu.Ui

// The service's small picture that stands for rooms.
Item {
    id: view

    property color color: Theme.secondaryTextColor

    implicitWidth: 15
    implicitHeight: 15
    Accessible.ignored: true

    Picture {
        id: picture

        anchors.fill: parent
        address: RoomPictures.room
        radius: 3
    }
    AppIcon {
        anchors.centerIn: parent
        visible: picture.status === Picture.Failed
        icon: "meeting-room"
        size: parent.width
        color: view.color
    }
}
