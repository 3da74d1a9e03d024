import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.Services
import Tavu.Ui

// The field for messages, or a notice why the user can't write. An unsent text is kept.
FocusScope {
    id: bar

    required property roomTheme look
    property Item around // what is typed anywhere in this item goes into the field
    readonly property int input: Chat.outgoing.input
    readonly property string peer: Chat.conversations.open.peerIdentity
    property string writtenTo // the member to whom the field's text is addressed; empty for the public chat
    property bool isEmojiOpen: false
    readonly property real wantedWidth: 456 // there the field has 260 beside all buttons
    readonly property bool isFolded: width < wantedWidth // the emoji are among what "+" offers

    onInputChanged: if (input !== OutgoingChat.Open) isEmojiOpen = false
    onIsEmojiOpenChanged: if (!isEmojiOpen && input === OutgoingChat.Open) PageFocus.give(box.field)
    implicitHeight: input === OutgoingChat.Open ? composer.height : notice.height
    onPeerChanged: {
        takeDraft()
        if (peer !== "")
            PageFocus.give(box.field)
    }
    Component.onCompleted: takeDraft()

    function takeDraft() {
        writtenTo = peer
        box.begin(Chat.outgoing.draft(peer))
        box.field.cursorPosition = box.field.length
    }

    function mention(name: string) {
        const field = box.field
        const text = "@" + name + " "
        const at = Math.min(field.selectionStart, field.length)
        field.insert(at, text)
        field.cursorPosition = at + text.length
        PageFocus.give(field)
    }

    function addEmoji(emoji: string) {
        if (!Chat.outgoing.ensureFewEmoji(box.text + emoji))
            return
        box.field.insert(box.field.length, emoji)
        if (bar.Window.activeFocusItem instanceof TextInput) // he has searched for it, and writes on
            box.field.forceActiveFocus()
        EmojiList.rememberUse(emoji)
    }

    Connections {
        target: SavedMessages

        // Agreed: it replaces what the user has written.
        function onChosen(text: string) {
            box.text = text
            box.field.cursorPosition = box.field.length
        }
    }
    Connections {
        target: MessageActions

        function onMentioned(name: string) { bar.mention(name) }
    }
    Connections {
        target: MoreOptions

        function onEmojiChosen() { bar.isEmojiOpen = true }
    }
    Connections {
        target: Chat.outgoing

        function onSubmitted(text: string) { box.forget(text) }
        function onReturned() { bar.takeDraft() }
        function onReplyTargetChanged() {
            if (!Chat.outgoing.replyTarget.isNone)
                PageFocus.give(box.field)
        }
    }
    Rectangle {
        id: composer

        width: parent.width
        height: box.height + 12
        visible: bar.input === OutgoingChat.Open
        enabled: visible // else the field would keep the keyboard, and Enter would send
        color: Theme.isDarkTheme ? "#424242" : bar.look.inputBarColor

        SoftShadow { anchors.fill: parent; radius: 0; blur: 4; drop: -2; color: Theme.isDarkTheme ? "#4D000000" : "#339E9E9E" }
        SendButton {
            id: send

            anchors.left: parent.left
            anchors.leftMargin: 8
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 6 + (box.leastHeight - height) / 2 // level with the field's last line
            color: bar.look.primaryColor
            text: Tr.t("chat.input.send")
            enabled: !limit.isExceeded
            onClicked: Chat.outgoing.submitChatMessage(box.text)
        }
        ComposerButton {
            id: emoji

            anchors.right: bar.isFolded ? parent.right : mic.left
            anchors.rightMargin: bar.isFolded ? 8 : 4
            anchors.bottom: send.bottom
            visible: !bar.isFolded || bar.isEmojiOpen
            costsNothing: true
            icon.name: bar.isEmojiOpen ? "keyboard" : "mood"
            color: Theme.isDarkTheme ? bar.isEmojiOpen ? "#FFE082" : "#BDBDBD" : bar.isEmojiOpen ? "#FF8F00" : "#757575"
            ground: Theme.isDarkTheme ? bar.isEmojiOpen ? "#5C4A1F" : "#3D3D3D" : bar.isEmojiOpen ? "#FFECB3" : "#EEEEEE"
            text: Tr.t(bar.isEmojiOpen ? "chat.input.keyboard" : "chat.input.emoji")
            onClicked: bar.isEmojiOpen = !bar.isEmojiOpen
        }
        MicButton {
            id: mic

            anchors.right: more.left
            anchors.rightMargin: 4
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 6 + (box.leastHeight - height) / 2
        }
        MoreButton {
            id: more

            anchors.right: parent.right
            anchors.rightMargin: 8
            anchors.bottom: send.bottom
            visible: !emoji.visible || !bar.isFolded
            onClicked: MoreOptions.open(bar.isFolded)
        }
        MessageField {
            id: box

            anchors.left: send.right
            anchors.leftMargin: 4
            anchors.right: bar.isFolded ? mic.left : emoji.left
            anchors.rightMargin: 4
            y: 6
            focus: true
            addressee: bar.writtenTo
            placeholder: Tr.t("chat.input.hint")
            fontSize: UserSettings.fontSize
            weight: UserSettings.boldText ? Font.Bold : Font.Normal
            textColor: Theme.isDarkTheme ? "#FFFFFF" : UserSettings.textColor
            around: bar.around
            takesPictures: true
            onTextChanged: Chat.outgoing.keepDraft(bar.writtenTo, text)
            onSubmitted: Chat.outgoing.submitChatMessage(text)
            onPicturePasted: Chat.stickers.paste()

            TextLimit { id: limit; field: box; longest: Chat.outgoing.longest }
        }
    }
    Loader {
        id: notice

        width: parent.width
        active: bar.input !== OutgoingChat.Open
        sourceComponent: {
            switch (bar.input) {
            case OutgoingChat.Muted: return muted
            case OutgoingChat.PeerBlocked: return blocked
            case OutgoingChat.PeerIgnored: return ignored
            case OutgoingChat.PeerOffline: return offline
            default: return guest
            }
        }
    }
    Component {
        id: muted

        Rectangle {
            implicitHeight: why.height
            color: why.color

            InputNotice {
                id: why

                readonly property string remaining: Chat.outgoing.muteRemaining

                anchors.left: parent.left
                anchors.right: voice.left
                accent: "#D32F2F"
                icon: "block"
                text: Tr.t("chat.muted_bar.message") + (remaining === "" ? "" : " · " + remaining)
            }
            MicButton {
                id: voice

                anchors.right: others.left
                anchors.rightMargin: 4
                anchors.verticalCenter: parent.verticalCenter
            }
            MoreButton {
                id: others

                anchors.right: parent.right
                anchors.rightMargin: 8
                anchors.verticalCenter: parent.verticalCenter
                onClicked: MoreOptions.open()
            }
        }
    }
    Component {
        id: blocked

        InputNotice {
            accent: "#D32F2F"
            icon: "block"
            text: Tr.t("chat.blocked_bar.message")
            action: Tr.t("chat.blocked_bar.unblock_button")
            actionIcon: "lock-open"
            actionColor: "#388E3C"
            onActionClicked: MessageActions.togglePrivateChatBlock(Chat.conversations.open)
        }
    }
    Component {
        id: ignored

        InputNotice {
            accent: "#D32F2F"
            icon: "person-off"
            text: Tr.t("chat.ignored_bar.message")
            action: Tr.t("participants.quick.unignore")
            actionIcon: "person"
            actionColor: "#388E3C"
            onActionClicked: MessageActions.stopIgnoring(Chat.conversations.open)
        }
    }
    Component {
        id: offline

        InputNotice {
            accent: "#F57C00"
            icon: "person-off"
            text: Tr.t("chat.offline.status", {name: Chat.conversations.open.peerName || Tr.t("chat.offline.default_name")})
        }
    }
    Component {
        id: guest

        InputNotice {
            accent: "#1976D2"
            icon: "lock"
            text: Tr.t("chat.guest_reply_bar.message")
            action: Doors.isOpen("guest_sign_in") ? Tr.t("chat.guest_reply_bar.sign_in") : ""
            actionIcon: "login"
            onActionClicked: Chat.conversations.requestGuestPrompt()
        }
    }
}
