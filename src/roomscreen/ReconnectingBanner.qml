import QtQuick
import Tavu.Room
import Tavu.Ui

// Tells that the connection is broken and that the program is trying to restore it.
Rectangle {
    id: banner

    readonly property color ink: Theme.textOn("#FFA726")
    readonly property bool isShown: RoomController.connectionState === Tavu.RoomConnectionState.Reconnecting

    implicitHeight: Math.max(59, texts.height + 20)
    visible: isShown
    clip: true
    gradient: Gradient {
        orientation: Gradient.Horizontal
        GradientStop { position: 0; color: "#FB8C00" }
        GradientStop { position: 1; color: "#FFA726" }
    }

    BusyIndicator {
        id: spinner

        anchors.left: parent.left
        anchors.leftMargin: 16
        anchors.verticalCenter: parent.verticalCenter
        width: 20
        height: 20
        color: banner.ink
    }
    Column {
        id: texts

        anchors.left: spinner.right
        anchors.leftMargin: 12
        anchors.right: cancel.left
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter

        AppText {
            width: parent.width
            text: Tr.t("room.reconnecting.title")
            font.weight: Font.Bold
            color: banner.ink
            maximumLineCount: 2
        }
        AppText {
            width: parent.width
            text: RoomController.reconnectAttempt > 0
                  ? Tr.t("room.reconnecting.attempt", {current: RoomController.reconnectAttempt,
                                                        max: RoomController.mostReconnectAttempts})
                  : Tr.t("rooms.slow_hint")
            look: Theme.bodySmall
            color: Theme.tint(banner.ink, 0.85)
            maximumLineCount: 1
        }
    }
    AppButton {
        id: cancel

        anchors.right: parent.right
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        kind: AppButton.Plain
        color: banner.ink
        text: Tr.t("room.reconnecting.cancel")
        onClicked: RoomController.exitRoom()
    }
}
