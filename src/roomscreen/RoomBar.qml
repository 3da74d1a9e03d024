import QtQuick
import Tavu.Room
import Tavu.RoomScreen
import Tavu.Ui

// The bar above the room: what the user can open at its right, the stage in the middle, the room's sound at its left.
Rectangle {
    id: bar

    required property bool isChatShown
    readonly property roomTheme theme: RoomController.chatTemplate.effectiveRoomTheme

    signal chatToggled

    implicitHeight: 56
    color: Theme.tint(theme.appBarColor, 0.95)

    IconButton {
        id: menuButton

        anchors.left: parent.left
        anchors.leftMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        icon.name: "more-vert"
        text: Tr.t("room.menu.tooltip")
        color: bar.theme.appBarIconColor
        onClicked: {
            menu.active = true
            const entries = menu.item as RoomMenuView
            entries.popup(menuButton, menuButton.width - entries.width, menuButton.height)
        }
    }
    Loader {
        id: menu

        active: false
        sourceComponent: RoomMenuView {
            isChatShown: bar.isChatShown
            onChatToggled: bar.chatToggled()
        }
    }
}
