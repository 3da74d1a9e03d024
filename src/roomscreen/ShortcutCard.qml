import QtQuick
import Tavu.Ui

// A button in the drawer that opens a feature of the room.
Pressable {
    id: card

    required property var colors // the colours of its background, from corner to corner

    implicitHeight: 76
    radius: 14
    background: GradientBox {
        radius: card.radius
        colors: card.colors
    }

    AppIcon {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 12
        icon: card.icon.name
        size: 28
        color: "#FFFFFF"
    }
    AppText {
        x: 6
        y: 46
        width: parent.width - 12
        text: card.text
        look: Theme.labelMedium
        color: "#FFFFFF"
        horizontalAlignment: Text.AlignHCenter
        maximumLineCount: 1
    }
}
