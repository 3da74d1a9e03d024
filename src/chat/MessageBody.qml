import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.Services
import Tavu.Ui

// The content of a message's bubble. Its width follows from its content.
Column {
    id: body

    required property chatMessage message
    required property real maximumWidth
    required property bool atRight
    required property color textColor
    readonly property bool isPlaying: (words.item as VoiceMessagePlayerRow)?.isPlaying ?? false // a voice note

    spacing: 4
    LayoutMirroring.enabled: atRight
    LayoutMirroring.childrenInherit: true

    component Mark: Loader {
        id: mark

        required property string icon
        required property real share // scales the font's size
        required property color color

        anchors.verticalCenter: parent.verticalCenter
        visible: active
        sourceComponent: Component {
            AppIcon { icon: mark.icon; size: Math.round(UserSettings.fontSize * mark.share); color: mark.color }
        }
    }

    Loader {
        anchors.left: parent.left
        active: body.message.mentionsMe
        visible: active
        sourceComponent: Row {
            spacing: 4

            AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: "alternate-email"; size: 12; color: "#4DB6AC" }
            AppText {
                width: Math.ceil(implicitWidth)
                text: Tr.t("msg.mention.badge")
                font.pixelSize: 10
                font.weight: Font.DemiBold
                color: "#4DB6AC"
            }
        }
    }
    Row {
        id: heading

        anchors.left: parent.left
        spacing: 4

        AppText {
            width: Math.min(Math.ceil(implicitWidth), body.maximumWidth - marks.width - heading.spacing)
            text: body.message.senderLabel
            font.pixelSize: 18 // Agreed: whatever size the user has chosen for the chat
            font.weight: body.message.isFromVisitor ? Font.DemiBold : Font.Bold
            color: Theme.isDarkTheme ? "#E8E8E8" : "#DD000000"
            wrapMode: Text.NoWrap
        }
        Row {
            id: marks

            anchors.verticalCenter: parent.verticalCenter
            spacing: 4

            Mark { active: body.message.senderHearsNothing; icon: "volume-off"; share: 0.8; color: "#EF5350" }
            Mark { active: body.message.isPrivate; icon: "lock"; share: 0.85; color: "#9E9E9E" }
            AppText {
                anchors.verticalCenter: parent.verticalCenter
                // Text that is aligned at the right is blurred unless it begins on a whole pixel.
                width: Math.ceil(implicitWidth)
                leftPadding: 4
                rightPadding: 4
                text: Tr.time(body.message.timestampMs)
                font.pixelSize: UserSettings.fontSize * 0.72
                color: "#9E9E9E"
                wrapMode: Text.NoWrap
            }
            Mark {
                active: body.message.isPrivate && body.message.isLocal && !body.message.isLost && Chat.privacy.readReceipts
                icon: body.message.isRead ? "done-all" : body.message.hasArrived ? "done" : "schedule"
                share: 0.82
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
        anchors.left: parent.left
        active: body.message.imageUrl !== ""
        visible: active
        sourceComponent: ChatPicture {
            address: body.message.imageUrl
            isSticker: body.message.isSticker
            largest: Qt.size(Math.min(250, body.maximumWidth), 300)
        }
    }
    Loader {
        id: words

        anchors.left: parent.left
        active: body.message.text !== ""
        visible: active
        sourceComponent: {
            const note = body.message.data // for a voice note, the VoiceNote
            return note === undefined ? writtenText : note.isSound ? voicePlayer : voiceLabel
        }
    }
    Loader { // below, as it would leave no room for the name
        anchors.left: parent.left
        active: body.message.isLost
        visible: active
        sourceComponent: AppText {
            width: Math.ceil(implicitWidth)
            text: Tr.t("chat.not_delivered")
            font.pixelSize: UserSettings.fontSize * 0.72
            color: Theme.distinct("#EF5350")
        }
    }

    Component {
        id: writtenText

        CollapsibleMessageText {
            text: body.message.text
            names: body.message.mentions
            maximumWidth: body.maximumWidth
            color: body.textColor
            largeEmoji: body.message.imageUrl === ""
        }
    }
    Component {
        id: voicePlayer

        VoiceMessagePlayerRow {
            width: Math.min(Math.max(implicitWidth, heading.width), body.maximumWidth)
            note: body.message.data
        }
    }
    Component { id: voiceLabel; VoiceNoteLabel {} }
}
