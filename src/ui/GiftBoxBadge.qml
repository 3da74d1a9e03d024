import QtQuick
import Tavu.Ui

// The gift box on a white disc.
Rectangle {
    id: badge

    property real size: 38
    property real pictureSize: 24

    implicitWidth: size
    implicitHeight: size
    radius: size / 2
    color: "#FFFFFF"
    border.width: 2
    border.color: "#8CE91E63"

    SoftShadow { anchors.fill: parent; radius: badge.radius; blur: 8; drop: 2; color: "#38E91E63" }
    Image {
        anchors.centerIn: parent
        width: badge.pictureSize
        height: width
        source: Assets.url("images/giftbox.svg")
        sourceSize.width: 96
        mipmap: true
    }
}
