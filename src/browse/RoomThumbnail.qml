import QtQuick
import Tavu.Browse
import Tavu.Ui

// A room's picture, or an icon in its place. A closed room has a lock on it.
Item {
    id: thumbnail

    required property roomSummary room
    property real radius: 12
    property real lockSize: 24
    property color color: Theme.themeTextColor // of the icon that is shown when no picture can be loaded
    readonly property string lock: room.isPremiumStyled ? RoomPictures.lockedPremiumRoom : RoomPictures.lockedRoom
    readonly property bool isOwn: own.status === Picture.Ready || own.status === Picture.Loading

    implicitWidth: 60
    implicitHeight: 60
    Accessible.ignored: true

    Rectangle {
        anchors.fill: parent
        visible: own.status !== Picture.Ready
        radius: thumbnail.radius
        color: thumbnail.room.isPremiumStyled ? Theme.blend("#FFFFFF", thumbnail.color, 0.2)
                                              : Theme.blend(Theme.themeForegroundColor, thumbnail.color, 0.1)
    }
    AppIcon {
        anchors.centerIn: parent
        visible: !thumbnail.isOwn && standIn.status !== Picture.Ready && standIn.status !== Picture.Loading
        icon: thumbnail.room.isLocked ? "lock" : "image"
        size: 28
        color: thumbnail.color
    }
    // Agreed: an open room with premium colours gets no picture from the service, only the icon.
    Picture {
        id: standIn

        anchors.fill: parent
        visible: !thumbnail.isOwn
        address: thumbnail.isOwn || (thumbnail.room.isPremiumStyled && !thumbnail.room.isLocked) ? ""
               : thumbnail.room.isLocked ? thumbnail.lock : RoomPictures.room
        radius: thumbnail.radius
    }
    BusyIndicator {
        anchors.centerIn: parent
        width: 20
        height: 20
        visible: own.status === Picture.Loading
        color: Theme.tint(thumbnail.color, 0.5)
        stroke: 2
    }
    Picture {
        id: own

        anchors.fill: parent
        address: thumbnail.room.roomImageUrl
        radius: thumbnail.radius
        retries: 2
    }
    Rectangle {
        anchors.fill: parent
        visible: thumbnail.room.isLocked && own.status === Picture.Ready
        radius: thumbnail.radius
        color: "#26000000"

        Picture {
            id: smallLock

            anchors.centerIn: parent
            width: thumbnail.lockSize
            height: thumbnail.lockSize
            address: parent.visible ? thumbnail.lock : ""
            cover: false
        }
        AppIcon {
            anchors.centerIn: parent
            visible: smallLock.status === Picture.Failed
            icon: "lock"
            size: thumbnail.lockSize
            color: "#FFFFFF"
        }
    }
}
