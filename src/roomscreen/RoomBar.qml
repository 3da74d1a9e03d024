import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.RoomScreen
import Tavu.Ui

// The bar above the room: what the user can open at its right, the stage in the middle, the room's sound at its left.
Rectangle {
    id: bar

    required property bool isChatShown
    readonly property roomTheme theme: RoomController.chatTemplate.effectiveRoomTheme

    signal chatToggled
    signal conversationsWanted

    implicitHeight: 56
    color: Theme.tint(theme.appBarColor, 0.95)

    Row {
        anchors.left: parent.left
        anchors.leftMargin: 8
        anchors.verticalCenter: parent.verticalCenter

        IconButton {
            id: menuButton

            icon.name: "more-vert"
            text: Tr.t("room.menu.tooltip")
            color: bar.theme.appBarIconColor
            onClicked: {
                menu.active = true
                const entries = menu.item as RoomMenuView
                entries.popup(menuButton, menuButton.width - entries.width, menuButton.height)
            }
        }
        IconButton {
            icon.name: "forum"
            text: Tr.t("room.tooltip.private_chats")
            color: bar.theme.appBarIconColor
            onClicked: bar.conversationsWanted()

            CountBadge {
                anchors.right: parent.right
                count: Chat.conversations.unreadCount
            }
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
