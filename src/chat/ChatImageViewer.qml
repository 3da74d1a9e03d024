import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// One picture over the whole window. The user enlarges it with the wheel, and drags it.
AppPopup {
    id: viewer

    required property string address
    readonly property bool isMoved: picture.scale !== 1 || picture.x !== 0 || picture.y !== 0

    function reset() {
        picture.scale = 1
        picture.x = 0
        picture.y = 0
    }

    x: 0
    y: 0
    width: parent ? parent.width : 0
    height: parent ? parent.height : 0
    margins: 0

    T.Overlay.modal: Rectangle { color: "#B3000000" }
    enter: Transition { NumberAnimation { property: "opacity"; from: 0; to: 1; duration: 200 } }

    contentItem: Item {
        clip: true

        TapHandler { enabled: !viewer.isMoved; onTapped: viewer.close() }
        Item {
            id: picture

            width: parent.width
            height: parent.height

            Picture {
                id: image

                anchors.centerIn: parent
                width: parent.width - 32
                height: parent.height - 32
                address: viewer.address
                cover: false
                retries: 2
            }
            DragHandler { cursorShape: Qt.ClosedHandCursor }
            WheelHandler {
                target: null
                onWheel: event => {
                    const scale = picture.scale * Math.pow(1.2, event.angleDelta.y / 120)
                    picture.scale = Math.max(0.5, Math.min(scale, 5))
                }
            }
            PinchHandler { target: picture; minimumScale: 0.5; maximumScale: 5; minimumRotation: 0; maximumRotation: 0 }
        }
        BusyIndicator {
            anchors.centerIn: parent
            visible: image.status === Picture.Loading
            color: "#FFFFFF"
        }
        AppIcon {
            anchors.centerIn: parent
            visible: image.status === Picture.Failed
            icon: "broken-image"
            size: 48
            color: Theme.dangerColor
        }
        IconButton {
            x: Tr.rightToLeft ? 8 : parent.width - width - 8
            y: 8
            focus: true
            icon.name: "close"
            iconSize: 28
            text: Tr.t("common.close")
            color: "#FFFFFF"
            onClicked: viewer.close()

            Rectangle { anchors.fill: parent; z: -1; radius: width / 2; color: "#80000000" }
        }
        Pressable {
            anchors.horizontalCenter: parent.horizontalCenter
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 16
            visible: viewer.isMoved
            horizontalPadding: 16
            verticalPadding: 8
            radius: 16
            onClicked: viewer.reset()

            contentItem: AppText { text: Tr.t("msg.image_viewer.reset"); font.pixelSize: 13; color: "#FFFFFF" }
            background: Rectangle { radius: 20; color: "#99000000" }
        }
    }
}
