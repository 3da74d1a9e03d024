import QtQuick
import Tavu.Ui

// One of the assistant's voices: its round picture, or without one an icon or its first letter.
Rectangle {
    id: avatar

    property string pictureUrl
    required property string label
    property real size: 40
    required property color accent
    property string icon

    implicitWidth: size
    implicitHeight: size
    radius: size / 2
    color: picture.status === Picture.Ready ? "transparent" : Theme.tint(accent, 0.15)

    Picture {
        id: picture

        anchors.fill: parent
        address: avatar.pictureUrl.trim()
        radius: avatar.size / 2
        largest: 512
    }
    AppIcon {
        anchors.centerIn: parent
        visible: picture.status !== Picture.Ready
        icon: avatar.icon
        size: avatar.size / 2
        color: avatar.accent
    }
    AppText {
        anchors.centerIn: parent
        visible: picture.status !== Picture.Ready && avatar.icon === ""
        text: Avatars.nameInitial(avatar.label)
        font.pixelSize: avatar.size * 0.42
        font.weight: Font.Bold
        color: avatar.accent
    }
}
