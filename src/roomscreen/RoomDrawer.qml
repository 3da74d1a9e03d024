import QtQuick
import QtQuick.Templates as T
import Tavu.Chat
import Tavu.Room
import Tavu.RoomScreen
import Tavu.Ui

// A panel that slides in from the right, with the user's private conversations and buttons for the room's features.
T.Drawer {
    id: drawer

    readonly property roomTheme look: RoomController.chatTemplate.effectiveRoomTheme
    property var shortcuts: []

    function follow(shortcut: var) {
        if (!shortcut.staysHere)
            close()
        Openers.open(shortcut.door)
    }

    edge: Qt.RightEdge
    width: Math.min(360, parent ? parent.width - 56 : 360)
    height: parent ? parent.height : 0
    onAboutToShow: {
        shortcuts = RoomMenu.shortcuts()
        conversations.positionViewAtBeginning()
    }

    readonly property FocusReturn focusReturn: FocusReturn { popup: drawer }
    readonly property BackShortcut backShortcut: BackShortcut { enabled: drawer.opened; onActivated: drawer.close() }

    T.Overlay.modal: Rectangle {
        color: Theme.barrierColor
        Behavior on opacity { NumberAnimation { duration: 150 } }
    }
    enter: Transition { NumberAnimation { property: "position"; to: 1; duration: 220; easing.type: Easing.OutCubic } }
    exit: Transition { NumberAnimation { property: "position"; to: 0; duration: 180; easing.type: Easing.InCubic } }
    background: Rectangle { color: Theme.themeSchemeColor }

    contentItem: Item {
        LayoutMirroring.enabled: true
        LayoutMirroring.childrenInherit: true

        Rectangle {
            id: header

            width: parent.width
            height: 56
            color: drawer.look.privateChatBarColor

            AppText {
                anchors.verticalCenter: parent.verticalCenter
                anchors.left: parent.left
                anchors.leftMargin: 16
                anchors.right: buttons.left
                anchors.rightMargin: 8
                text: Tr.t("room.drawer.private_chats")
                look: Theme.headlineSmall
                font.weight: Font.Bold
                color: drawer.look.privateChatBarTextColor
                maximumLineCount: 1
            }
            Row {
                id: buttons

                anchors.right: parent.right
                anchors.rightMargin: 16
                anchors.verticalCenter: parent.verticalCenter
                spacing: 8

                // Agreed: two of the cards below are here once more, in the opposite order.
                Repeater {
                    model: drawer.shortcuts.filter(shortcut => shortcut.tip !== "").reverse()

                    IconButton {
                        id: button

                        required property var modelData

                        icon.name: modelData.icon
                        iconSize: 18
                        text: modelData.tip
                        color: drawer.look.privateChatBarTextColor
                        background: Rectangle {
                            radius: 8
                            color: Theme.tint(button.color, button.hovered ? 0.3 : 0.2)
                        }
                        onClicked: drawer.follow(modelData)
                    }
                }
            }
        }
        ListView {
            id: conversations

            anchors.top: header.bottom
            anchors.bottom: parent.bottom
            width: parent.width
            clip: true
            boundsBehavior: Flickable.StopAtBounds
            model: StillRows { source: Chat.conversations; key: "peerIdentity"; isHeld: aim.isHolding }
            currentIndex: -1 // with a current row, the list would scroll along when that conversation moves
            T.ScrollBar.vertical: AppScrollBar { isSlim: true } // beside the rows

            header: Column {
                width: conversations.width
                // The list holds its rows in place when the part above them gets higher, and that would be out of sight.
                onHeightChanged: if (!drawer.opened) Qt.callLater(conversations.positionViewAtBeginning)

                Flow {
                    id: cards

                    width: parent.width
                    padding: 16
                    spacing: 12
                    visible: drawer.shortcuts.length > 0

                    Repeater {
                        model: drawer.shortcuts

                        ShortcutCard {
                            required property var modelData

                            width: (cards.width - 2 * cards.padding - 2 * cards.spacing) / 3
                            icon.name: modelData.icon
                            text: modelData.text
                            colors: modelData.colors
                            onClicked: drawer.follow(modelData)
                        }
                    }
                }
                Rectangle {
                    width: parent.width
                    height: 1
                    visible: cards.visible
                    color: Theme.themedBorderColor
                }
            }
            delegate: PrivateConversationRow {
                required property bool isGone

                width: conversations.width
                opacity: isGone ? 0.4 : 1
                onClicked: {
                    drawer.close()
                    Chat.conversations.openPrivateChat(conversation.peerIdentity)
                }
            }
        }
        ListAim { id: aim }
        StatePanel {
            anchors.fill: conversations
            anchors.topMargin: conversations.headerItem ? conversations.headerItem.height : 0
            visible: conversations.count === 0
            icon: "chat-bubble-outline"
            text: Tr.t("room.drawer.no_private_chats")
        }
    }
}
