import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.Ui

// The room's chat: what is said to all, or one private conversation. Rows and bars stand on the same sides in every
// language.
FocusScope {
    id: panel

    readonly property alias composerHeight: composer.height
    readonly property roomTheme look: RoomController.chatTemplate.effectiveRoomTheme

    Keys.onEscapePressed: event => {
        event.accepted = !Chat.outgoing.replyTarget.isNone
        Chat.outgoing.cancelReply()
    }

    Loader {
        id: header

        width: parent.width
        height: (item as Item)?.implicitHeight ?? 0
        active: Chat.conversations.open.peerIdentity !== ""
        sourceComponent: PrivateConversationHeader { look: panel.look }
    }
    MessageList {
        anchors.top: header.bottom
        anchors.bottom: composer.top
        width: parent.width
        look: panel.look
    }
    Column {
        id: composer

        anchors.bottom: parent.bottom
        width: parent.width

        ReplyPreviewBar { width: parent.width }
        ChatInputBar { width: parent.width; look: panel.look; focus: true }
    }
}
