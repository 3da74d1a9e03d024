import QtQuick
import Tavu.Activities
import Tavu.Chat
import Tavu.Room
import Tavu.RoomScreen
import Tavu.Ui

// The bar above the room. At the right it has buttons for the drawer and the menu, in the middle it shows who speaks,
// and at the left is the switch for the room's sound. RoomScreen mirrors it in every language, so what is anchored at
// the left here stands at the right.
Rectangle {
    id: bar

    required property bool showsOne // only the chat or only the people are shown, so there is a button for the other
    readonly property bool isChatShown: MainArea.content !== MainArea.People
    readonly property roomTheme theme: RoomController.chatTemplate.effectiveRoomTheme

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
                entries.toggle(menuButton, menuButton.width - entries.width, menuButton.height)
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
    SpeakerStrip {
        anchors.centerIn: parent
        look: bar.theme
        maximumWidth: bar.width - 2 * 96 // without the buttons at both sides
    }
    MusicSign {
        anchors.centerIn: parent
        visible: StageBar.text === "" && RoomMusic.isPlaying
        color: bar.theme.appBarTextColor
    }
    IconButton {
        anchors.right: sound.left
        anchors.verticalCenter: parent.verticalCenter
        visible: bar.showsOne
        costsNothing: true
        icon.name: bar.isChatShown ? "people" : "chat"
        text: Tr.t(bar.isChatShown ? "room.menu.show_people" : "room.menu.show_chat")
        color: bar.theme.appBarIconColor
        onClicked: MainArea.toggleChat()
    }
    IconButton {
        id: sound

        readonly property bool isOff: StageBar.roomAudioOff

        anchors.right: parent.right
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        costsNothing: true
        icon.name: isOff ? "volume-off" : "volume-up"
        text: Tr.t(isOff ? "room.tooltip.unmute" : "room.tooltip.mute")
        color: isOff ? "#FFFFFF" : bar.theme.appBarIconColor
        onClicked: StageBar.roomAudioOff = !isOff

        Rectangle { // tells a user who has switched the room's sound off why he hears nothing
            z: -1
            anchors.fill: parent
            radius: width / 2
            visible: parent.isOff
            color: "#D32F2F"
        }
    }
    Loader {
        id: menu

        active: false
        sourceComponent: RoomMenuView {}
    }
}
