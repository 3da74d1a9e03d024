import QtQuick
import Tavu.Ui

// A round button that shows only an icon: `text` tells what it does, as its tooltip and to screen readers.
Pressable {
    id: button

    property color color: Theme.themeTextColor
    property real iconSize: 24

    implicitWidth: iconSize + 16
    implicitHeight: iconSize + 16
    shrink: 0.92
    radius: width / 2

    contentItem: Item {
        AppIcon {
            anchors.centerIn: parent
            icon: button.icon.name
            size: button.iconSize
            color: button.enabled ? button.color : Theme.disabledTextColor
        }
    }
    background: Rectangle {
        radius: width / 2
        color: Theme.tint(button.color, button.down ? 0.16 : button.hovered ? 0.08 : 0)
    }

    AppToolTip { control: button; text: button.text }
}
