import QtQuick
import Tavu.Ui

// A round button beside the message field.
Pressable {
    id: button

    property color color: Theme.isDarkTheme ? "#BDBDBD" : "#616161"
    property color ground: Theme.isDarkTheme ? "#3D3D3D" : "#E0E0E0"

    radius: 16

    contentItem: Item {
        implicitWidth: 40
        implicitHeight: 40

        AppIcon { anchors.centerIn: parent; icon: button.icon.name; size: 24; color: button.color }
    }
    background: Rectangle {
        radius: 20
        color: Theme.blend(button.ground, Theme.isDarkTheme ? "#FFFFFF" : "#000000", button.down ? 0.16 : button.hovered ? 0.08 : 0)
    }

    AppToolTip { control: button; text: button.text }
}
