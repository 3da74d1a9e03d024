import QtQuick
import Tavu.Chat
import Tavu.Ui

// A photo or a sticker in the chat. A click on a photo enlarges it; a click on a sticker is left to its row.
Item {
    id: view

    required property string address
    required property bool isSticker
    required property size largest
    readonly property bool isReady: picture.status === Picture.Ready

    implicitWidth: isReady ? Math.ceil(picture.paintedSize.width) : Math.min(150, picture.width)
    implicitHeight: isReady ? Math.ceil(picture.paintedSize.height) : Math.min(200, picture.height)

    Rectangle {
        anchors.fill: parent
        radius: 12
        visible: !view.isReady
        color: Theme.isDarkTheme ? "#3D3D3D" : "#EEEEEE"

        BusyIndicator { anchors.centerIn: parent; visible: picture.status === Picture.Loading }
        AppIcon {
            anchors.centerIn: parent
            visible: picture.status === Picture.Failed
            icon: "broken-image"
            size: 32
            color: Theme.dangerColor
        }
    }
    Picture {
        id: picture

        anchors.centerIn: parent
        width: view.isSticker ? 100 : view.largest.width
        height: view.isSticker ? 100 : view.largest.height
        address: view.address
        cover: false
        radius: 12
        retries: 2
        moves: view.isSticker
    }
    TapHandler {
        enabled: !view.isSticker && view.isReady
        gesturePolicy: TapHandler.WithinBounds
        onTapped: MessageActions.showPicture(view.address)
    }
    HoverHandler { enabled: !view.isSticker; cursorShape: Qt.PointingHandCursor }
}
