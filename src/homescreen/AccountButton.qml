import QtQuick
import Tavu.Ui

// The name of the signed-in user. A click opens his account.
Pressable {
    id: button

    property real maximumWidth: 240

    implicitHeight: 32
    width: Math.min(implicitWidth, maximumWidth)
    horizontalPadding: 8
    radius: 16
    Accessible.name: text

    background: Rectangle {
        radius: 16
        color: Theme.tint(Theme.themeTextColor, button.down ? 0.16 : button.hovered ? 0.1 : 0.05)
    }
    contentItem: Item {
        implicitWidth: mark.width + 6 + Math.ceil(name.implicitWidth) + 4

        AppIcon {
            id: mark

            anchors.verticalCenter: parent.verticalCenter
            icon: "account-circle"
            size: 20
            color: Theme.primaryColor
        }
        AppText {
            id: name

            x: mark.width + 6
            width: parent.width - x
            anchors.verticalCenter: parent.verticalCenter
            text: button.text
            look: Theme.labelLarge
            maximumLineCount: 1
        }
    }
}
