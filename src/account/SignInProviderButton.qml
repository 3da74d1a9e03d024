import QtQuick
import Tavu.Ui

// A large button to sign in with one company. Its children are drawn in the circle above its text.
Pressable {
    id: button

    default property alias mark: circle.data

    implicitWidth: 150
    implicitHeight: 96
    radius: 16

    background: Rectangle {
        radius: 16
        color: Theme.isDarkTheme ? Theme.tint("#FFFFFF", button.hovered ? 0.09 : 0.05)
                                 : button.hovered ? "#F7F9FC" : "#FFFFFF"
        border.color: Theme.isDarkTheme ? "#1FFFFFFF" : "#E2E8F0"
        Behavior on color { ColorAnimation { duration: 200 } }

        SoftShadow { anchors.fill: parent; visible: !Theme.isDarkTheme; radius: 16; color: "#14000000" }
    }
    contentItem: Item {
        Column {
            anchors.centerIn: parent
            spacing: 6

            Rectangle {
                id: circle

                anchors.horizontalCenter: parent.horizontalCenter
                width: 50
                height: 50
                radius: 25
                color: Theme.isDarkTheme ? "#252A38" : "#FFFFFF"
                border.color: Theme.isDarkTheme ? "#1FFFFFFF" : "#E2E8F0"
            }
            AppText {
                anchors.horizontalCenter: parent.horizontalCenter
                text: button.text
                look: Theme.titleSmall
            }
        }
    }
}
