import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.Ui

// The room's chat: the public one or a private conversation. Its rows and bars keep their sides in every language.
FocusScope {
    id: panel

    property Item around: panel // what is typed anywhere in this item goes into the message field
    readonly property alias headHeight: header.height
    readonly property alias composerHeight: composer.height
    readonly property alias wantedWidth: bar.wantedWidth
    readonly property Item messages: list
    property alias aboveInput: extras.data // other features put their bars here
    property int emojiTab: EmojiPanel.Emoji // the one that was open last
    readonly property roomTheme look: RoomController.chatTemplate.effectiveRoomTheme

    enabled: visible // what can't be seen gets no key
    Keys.onEscapePressed: event => {
        const answers = !Chat.outgoing.replyTarget.isNone
        event.accepted = answers || bar.isEmojiOpen
        if (answers)
            Chat.outgoing.cancelReply()
        else
            bar.isEmojiOpen = false
    }

    Loader {
        id: header

        width: parent.width
        height: (item as Item)?.implicitHeight ?? 0
        active: Chat.conversations.open.peerIdentity !== ""
        sourceComponent: PrivateConversationHeader { look: panel.look }
    }
    MessageList {
        id: list

        anchors.top: header.bottom
        anchors.bottom: composer.top
        width: parent.width
        look: panel.look
    }
    Column {
        id: composer

        anchors.bottom: parent.bottom
        width: parent.width

        Column { id: extras; width: parent.width }
        ReplyPreviewBar { width: parent.width }
        Item {
            width: parent.width
            height: 28
            visible: Chat.stickers.isUploading

            BusyIndicator { anchors.centerIn: parent; width: 20; height: 20 }
        }
        ChatInputBar { id: bar; width: parent.width; look: panel.look; around: panel.around; focus: true }
        Loader {
            width: parent.width
            height: Math.round(Math.max(250, Math.min(panel.height * 0.4, 340)))
            visible: active
            active: bar.isEmojiOpen
            sourceComponent: EmojiPanel {
                tab: panel.emojiTab
                onTabChanged: panel.emojiTab = tab
                onChosen: emoji => bar.addEmoji(emoji)
            }
        }
    }
}
