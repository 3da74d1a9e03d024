import QtQuick
import Tavu.Chat
import Tavu.Ui

// One private conversation: the other member, the latest message, and the number of unread ones.
Pressable {
    id: row

    required property privateConversation conversation
    readonly property color accent: conversation.isOnline && !conversation.isBlocked ? Theme.successColor : "#9E9E9E"

    implicitHeight: 64
    shrink: 0.99
    text: conversation.peerName
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true
    background: Rectangle { color: Theme.tint(Theme.themeTextColor, row.down ? 0.1 : row.hovered ? 0.05 : 0) }

    Rectangle {
        id: avatar

        anchors.left: parent.left
        anchors.leftMargin: 16
        anchors.verticalCenter: parent.verticalCenter
        width: 40
        height: 40
        radius: 10
        color: "transparent"
        border.width: 2
        border.color: row.accent

        // Agreed: pictures of the members' own aren't shown here, only the program's avatars and letters.
        FramedAvatar {
            anchors.centerIn: parent
            source: Avatars.isAddress(row.conversation.avatarUrl) ? "" : row.conversation.avatarUrl
            name: row.conversation.peerName
            accountType: ""
            size: 36
            radius: 8
            fill: row.accent
        }
        Rectangle {
            anchors.right: parent.right
            anchors.bottom: parent.bottom
            anchors.margins: -4
            width: 16
            height: 16
            radius: 8
            visible: row.conversation.isBlocked

            AppIcon {
                anchors.centerIn: parent
                icon: "block"
                size: 14
                color: Theme.dangerColor
            }
        }
    }
    Column {
        anchors.left: avatar.right
        anchors.leftMargin: 12
        anchors.right: end.left
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter

        Row {
            width: parent.width
            spacing: 6

            AppText {
                width: Math.min(Math.ceil(implicitWidth), parent.width - (blocked.visible ? blocked.width + 6 : 0))
                text: row.conversation.peerName
                look: Theme.titleSmall
                wrapMode: Text.NoWrap
            }
            AppText {
                id: blocked

                visible: row.conversation.isBlocked
                text: Tr.t("chat.private.blocked_status")
                font.pixelSize: 12
                color: Theme.dangerTextColor
            }
        }
        AppText {
            width: parent.width
            text: row.conversation.lastText
            look: Theme.bodySmall
            maximumLineCount: 1
        }
    }
    Row {
        id: end

        anchors.right: parent.right
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter

        CountBadge {
            anchors.verticalCenter: parent.verticalCenter
            count: row.conversation.unreadCount
        }
        IconButton {
            icon.name: row.conversation.isBlocked ? "lock-open" : "block"
            iconSize: 20
            color: row.conversation.isBlocked ? Theme.dangerTextColor : Theme.adaptiveGreyTextColor
            text: Tr.t(row.conversation.isBlocked ? "chat.private.unblock_tooltip" : "chat.private.block_tooltip")
            onClicked: MessageActions.togglePrivateChatBlock(row.conversation)
        }
        IconButton {
            icon.name: "delete"
            iconSize: 20
            color: Theme.dangerTextColor
            text: Tr.t("chat.private.delete_tooltip")
            onClicked: MessageActions.deletePrivateConversation(row.conversation)
        }
    }
}
