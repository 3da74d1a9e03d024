import QtQuick
import Tavu.Ui

// The button that sends what was written in the field beside it.
Pressable {
    id: button

    required property color color

    icon.name: "send"
    radius: 20

    contentItem: Item {
        implicitWidth: 40
        implicitHeight: 40

        AppIcon { anchors.centerIn: parent; icon: button.icon.name; size: 20; color: Theme.textOn(button.color) }
    }
    background: Rectangle {
        radius: 20
        color: Theme.blend(button.color, "#000000", button.down ? 0.16 : button.hovered ? 0.08 : 0)
    }
}
