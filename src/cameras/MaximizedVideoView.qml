import QtQuick
import Tavu.Cameras
import Tavu.Ui

// The buttons and texts over a camera that fills the room.
Item {
    id: view

    required property string title
    required property bool isLocal
    required property bool canFlip
    required property int viewerCount

    signal closed
    signal flipped
    signal viewersWanted
    signal minimized

    GradientBox {
        width: parent.width
        height: 56
        colors: ["#B3000000", "#00000000"]
        direction: GradientBox.Vertical

        AppText {
            anchors.left: parent.left
            anchors.leftMargin: 16
            anchors.right: buttons.left
            anchors.rightMargin: 16
            anchors.verticalCenter: buttons.verticalCenter
            text: view.title
            color: "#FFFFFF"
            font.pixelSize: 16
            font.weight: Font.Bold
            maximumLineCount: 1
        }
        Row {
            id: buttons

            anchors.right: parent.right
            anchors.rightMargin: 16
            y: 8

            IconButton {
                visible: view.isLocal
                icon.name: "visibility"
                text: Tr.t("room.camera.viewers_tooltip")
                color: "#FFFFFF"
                onClicked: view.viewersWanted()

                Rectangle {
                    x: parent.width - width
                    width: Math.max(height, count.width + 8)
                    height: 16
                    radius: 8
                    visible: view.viewerCount > 0
                    color: "#2196F3"

                    AppText {
                        id: count

                        anchors.centerIn: parent
                        text: view.viewerCount
                        color: "#FFFFFF"
                        font.pixelSize: 10
                    }
                }
            }
            IconButton {
                icon.name: "fullscreen-exit"
                text: Tr.t("room.camera.window_tooltip")
                color: "#FFFFFF"
                onClicked: view.minimized()
            }
        }
    }
    GradientBox {
        anchors.bottom: parent.bottom
        width: parent.width
        height: 80
        colors: ["#00000000", "#B3000000"]
        direction: GradientBox.Vertical

        Row {
            anchors.centerIn: parent
            spacing: 24

            IconButton {
                visible: view.canFlip
                iconSize: 32
                icon.name: "cameraswitch"
                text: Tr.t("room.camera.flip_tooltip")
                color: "#FFFFFF"
                onClicked: view.flipped()
            }
            IconButton {
                iconSize: 32
                icon.name: "close"
                text: view.isLocal ? Tr.t("room.camera.off_tooltip") : Tr.t("room.camera.stop_tooltip")
                color: Theme.dangerColor
                onClicked: view.closed()
            }
        }
    }
}
