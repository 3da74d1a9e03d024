import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.Ui

// The name of the other member in the open conversation, and the button that leads back to the public chat.
Rectangle {
    id: header

    required property roomTheme look
    readonly property privateConversation peer: Chat.conversations.open
    readonly property color ink: peer.isBlocked ? "#FFFFFF" : look.privateChatBarTextColor

    implicitHeight: 59
    color: peer.isBlocked ? "#D32F2F" : look.privateChatBarColor

    component BarButton: IconButton {
        anchors.verticalCenter: parent.verticalCenter
        iconSize: 22
        color: header.ink
    }

    Row {
        id: start

        anchors.left: parent.left
        anchors.leftMargin: 4
        height: parent.height

        BarButton {
            icon.name: "arrow-back"
            text: Tr.t("chat.private.back_tooltip")
            onClicked: Chat.conversations.closePrivateChat()
        }
        FramedAvatar {
            anchors.verticalCenter: parent.verticalCenter
            source: header.peer.avatarUrl
            name: header.peer.peerName
            accountType: ""
            size: 32
            radius: 8
            fill: "#4DFFFFFF"
        }
    }
    Column {
        anchors.left: start.right
        anchors.leftMargin: 8
        anchors.right: end.left
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter

        Row {
            width: parent.width
            spacing: 4

            AppText {
                width: Math.min(Math.ceil(implicitWidth), parent.width - 18)
                text: header.peer.peerName
                look: Theme.titleSmall
                color: header.ink
                wrapMode: Text.NoWrap
            }
            AppIcon {
                anchors.verticalCenter: parent.verticalCenter
                visible: header.peer.isBlocked
                icon: "block"
                size: 14
                color: header.ink
            }
        }
        AppText {
            width: parent.width
            text: Tr.t(header.peer.isBlocked ? "chat.private.blocked_status" : "chat.private.status")
            font.pixelSize: 12
            color: Theme.tint(header.ink, 0.9)
            maximumLineCount: 1
        }
    }
    Row {
        id: end

        anchors.right: parent.right
        anchors.rightMargin: 4
        height: parent.height

        Pressable {
            id: giftButton

            readonly property var who: ({identity: header.peer.peerIdentity, name: header.peer.peerName})

            anchors.verticalCenter: parent.verticalCenter
            visible: !header.peer.isBlocked && Doors.isOpen("send_gift", who)
            radius: 18
            text: Tr.t("msg.menu.send_gift")
            onClicked: Openers.open("send_gift", who)
            contentItem: GiftBoxBadge { size: 36; pictureSize: 28 }

            AppToolTip { control: giftButton; text: giftButton.text }
        }
        BarButton {
            icon.name: "delete"
            text: Tr.t("chat.private.delete_tooltip")
            onClicked: MessageActions.deletePrivateConversation(header.peer)
        }
        BarButton {
            icon.name: header.peer.isBlocked ? "lock-open" : "block"
            text: Tr.t(header.peer.isBlocked ? "chat.private.unblock_tooltip" : "chat.private.block_tooltip")
            onClicked: MessageActions.togglePrivateChatBlock(header.peer)
        }
    }
}
