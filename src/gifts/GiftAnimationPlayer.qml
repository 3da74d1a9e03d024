import QtQuick
import Tavu.Ui

// A gift's animation, or what there is instead: its still picture, or an icon.
Item {
    id: player

    property string address
    property string still
    property real iconSize: width * 0.35
    property color iconColor: "#F48FB1"
    readonly property bool isMissing: isNothing(animation)

    function isNothing(picture: Picture): bool {
        return picture.status === Picture.Empty || picture.status === Picture.Failed
    }

    Picture {
        id: animation

        anchors.fill: parent
        address: player.address
        moves: true
        cover: false
        largest: 1280
    }
    Picture {
        id: stillPicture

        anchors.fill: parent
        address: player.isMissing ? player.still : ""
        moves: true // the service may have a GIF there, too
        cover: false
    }
    AppIcon {
        anchors.centerIn: parent
        visible: player.isMissing && player.isNothing(stillPicture)
        icon: "card-giftcard"
        size: player.iconSize
        color: player.iconColor
    }
}
