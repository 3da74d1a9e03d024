import QtQuick
import Tavu.Chat
import Tavu.Services
import Tavu.Ui

// What stands in the bubble of a member's message. It is as wide as it must be.
Column {
    id: body

    required property chatMessage message
    required property real maximumWidth
    required property bool atRight
    required property color textColor
    readonly property color quiet: "#9E9E9E"

    spacing: 4
    LayoutMirroring.enabled: atRight
    LayoutMirroring.childrenInherit: true

    Row {
        anchors.left: parent.left
        spacing: 4
        visible: body.message.mentionsMe

        AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: "alternate-email"; size: 12; color: "#4DB6AC" }
        AppText {
            text: Tr.t("msg.mention.badge")
            font.pixelSize: 10
            font.weight: Font.DemiBold
            color: "#4DB6AC"
        }
    }
    Row {
        id: heading

        anchors.left: parent.left
        spacing: 4

        AppText {
            width: Math.min(Math.ceil(implicitWidth), body.maximumWidth - marks.width - heading.spacing)
            text: body.message.senderLabel
            font.pixelSize: 18
            font.weight: body.message.senderTp < 1 ? Font.DemiBold : Font.Bold
            color: Theme.isDarkTheme ? "#E8E8E8" : "#DD000000"
            wrapMode: Text.NoWrap
        }
        Row {
            id: marks

            anchors.verticalCenter: parent.verticalCenter
            spacing: 4

            AppIcon {
                anchors.verticalCenter: parent.verticalCenter
                visible: body.message.senderMuted
                icon: "volume-off"
                size: ChatSettings.fontSize * 0.8
                color: "#EF5350"
            }
            AppIcon {
                anchors.verticalCenter: parent.verticalCenter
                visible: body.message.isPrivate
                icon: "lock"
                size: ChatSettings.fontSize * 0.85
                color: body.quiet
            }
            AppText {
                anchors.verticalCenter: parent.verticalCenter
                leftPadding: 4
                rightPadding: 4
                text: Tr.clockTime(body.message.timestampMs)
                font.pixelSize: ChatSettings.fontSize * 0.72
                color: body.quiet
                wrapMode: Text.NoWrap
            }
            AppIcon {
                anchors.verticalCenter: parent.verticalCenter
                visible: body.message.isPrivate && body.message.isLocal && Chat.privacy.readReceipts
                icon: body.message.isRead ? "done-all" : "done"
                size: ChatSettings.fontSize * 0.82
                color: body.message.isRead ? "#2196F3" : "#BDBDBD"
            }
        }
    }
    Loader {
        anchors.left: parent.left
        active: !body.message.quotedMessage.isNone
        visible: active
        sourceComponent: QuotedText { quote: body.message.quotedMessage; maximumWidth: body.maximumWidth }
    }
    Loader {
        anchors.right: body.atRight ? undefined : parent.right
        anchors.left: body.atRight ? parent.left : undefined
        active: body.message.imageUrl !== ""
        visible: active
        sourceComponent: ChatPicture {
            address: body.message.imageUrl
            isSticker: body.message.isSticker
            largest: Qt.size(Math.min(250, body.maximumWidth), 300)
        }
    }
    Loader {
        anchors.right: body.atRight ? undefined : parent.right
        anchors.left: body.atRight ? parent.left : undefined
        active: body.message.text !== ""
        visible: active
        sourceComponent: CollapsibleMessageText {
            text: body.message.text
            names: body.message.mentions
            maximumWidth: body.maximumWidth
            color: body.textColor
            largeEmoji: body.message.imageUrl === ""
        }
    }
}
