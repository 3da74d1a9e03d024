import QtQuick
import QtQuick.Templates as T
import Tavu.Activities
import Tavu.Chat
import Tavu.Gifts
import Tavu.Room
import Tavu.RoomScreen
import Tavu.Services
import Tavu.Ui

// The room that the user is in. It has the same order in every language:
//
//     people (384 wide, or what the chat leaves)   |   chat
//
// with the bar above both. Without the chat, the people take its place; a window too narrow for both shows one of them,
// and the bar has a button for the other. The field where one writes is the last for the keyboard: from there Tab leads
// to the bar, and not through all people first.
Page {
    id: page

    readonly property bool isChatShown: MainArea.content !== MainArea.People
    readonly property bool areBothShown: isChatShown && width >= 720
    readonly property roomTheme look: RoomController.chatTemplate.effectiveRoomTheme
    readonly property color titleBarColor: look.appBarColor
    // When this becomes false, the user has left the room and the screen is about to close.
    readonly property bool isInside: RoomController.roomNumber > 0
    readonly property string peer: Chat.conversations.open.peerIdentity
    readonly property bool isWithAssistant: MainArea.content === MainArea.WithAssistant
    readonly property AssistantChatPanel assistant: assistantPlace.item as AssistantChatPanel

    function back() {
        for (let i = layers.count - 1; i >= 0; --i) {
            if ((layers.itemAt(i) as RoomLayer).back())
                return
        }
        if (!MainArea.goBack())
            RoomExit.confirmLeaveRoom()
    }
    function write() { PageFocus.give(assistant ?? chat) }

    // What waits until the user is free has its cards above the field. They come after a quiz question, as they would
    // move it.
    readonly property bool areCardsShown: !Quiz.player.isAsked
    readonly property real headHeight: !isChatShown ? 0 : assistant ? assistant.headHeight : chat.headHeight

    noticeMargin: !isChatShown ? foot.takenHeight : assistant ? assistant.composerHeight : chat.composerHeight
    LayoutMirroring.enabled: true
    LayoutMirroring.childrenInherit: true
    onPeerChanged: write()
    onAssistantChanged: {
        if (isInside)
            write()
    }
    onIsChatShownChanged: {
        if (isChatShown)
            write()
    }
    onTitleBarColorChanged: TitlebarColorService.setTitleBarColor(titleBarColor)
    T.StackView.onActivated: {
        PageFocus.fallback = page
        write()
        RoomController.reportRoomShown()
    }
    Component.onDestruction: TitlebarColorService.applyAppTitleBarColor()

    Connections {
        target: MessageActions

        function onMentioned() { MainArea.showChat() }
    }
    Connections {
        target: Leaderboard

        function onAsksForReceiverChanged() {
            if (Leaderboard.asksForReceiver && !page.areBothShown)
                MainArea.showPeople()
        }
    }
    RoomBar {
        id: bar

        width: parent.width
        visible: page.isInside
        showsOne: !page.areBothShown
        onConversationsWanted: drawer.open()
    }
    RoomDrawer { id: drawer }
    Rectangle {
        id: side

        anchors.top: bar.bottom
        anchors.bottom: parent.bottom
        anchors.right: parent.right
        width: Math.max(300, Math.min(384, parent.width - chat.wantedWidth))
        z: 1
        visible: page.isInside && page.areBothShown
        color: Theme.isDarkTheme ? "#2D2D2D" : "#FAFAFA"

        SidePanelHeader {
            id: header

            width: parent.width
            peopleCount: people.count
        }
        Item {
            id: sidePlace

            anchors.top: header.bottom
            anchors.bottom: parent.bottom
            width: parent.width
        }
        Rectangle {
            anchors.left: parent.left
            width: 2
            height: parent.height
            color: Theme.isDarkTheme ? "#4D4D4D" : Theme.tint(page.look.primaryColor, 0.3)
        }
    }
    Item {
        anchors.top: bar.bottom
        anchors.bottom: parent.bottom
        anchors.left: parent.left
        anchors.right: page.areBothShown ? side.left : parent.right
        visible: page.isInside

        ReconnectingBanner {
            id: banner

            width: parent.width
            height: isShown ? implicitHeight : 0
        }
        // Above the chat, each at its height: cameras 2 to 5, games 6, a quiz 8 to 11, hints 12, gifts 13. This banner
        // is seen for a moment only, so it lies above the hints.
        TalkModeBanner {
            anchors.top: banner.bottom
            width: parent.width
            z: 12.5
        }
        Repeater {
            id: layers

            model: Openers.layers

            RoomLayer {
                required property url modelData

                anchors.fill: parent
                content: !page.isChatShown ? people : page.assistant ? page.assistant.messages : chat.messages
                isOverChat: chat.visible && page.peer === "" // other features show nothing over a private chat
                isOverConversation: page.headHeight > 0 // the public chat has no head
                topMargin: banner.height + page.headHeight
                composerHeight: page.noticeMargin
                z: Openers.layerOrder(modelData)
                source: modelData
            }
        }
        Item {
            id: mainPlace

            anchors.top: banner.bottom
            anchors.bottom: parent.bottom
            width: parent.width

            ChatPanel {
                id: chat

                anchors.fill: parent
                visible: page.isChatShown && !page.isWithAssistant
                around: page
                aboveInput: [
                    WaitingCards { width: chat.width; visible: page.areCardsShown },
                    UserSongPlayerBar { width: chat.width }
                ]
            }
            Loader {
                id: assistantPlace

                anchors.fill: parent
                active: page.isWithAssistant
                sourceComponent: AssistantChatPanel {
                    id: talk

                    around: page
                    aboveInput: WaitingCards { width: talk.width; visible: page.areCardsShown }
                }
            }
            WaitingCards {
                id: foot

                readonly property real takenHeight: visible ? height : 0

                anchors.bottom: parent.bottom
                width: parent.width
                visible: !page.isChatShown && page.areCardsShown
            }
        }
    }
    PickReceiverHint {
        id: hint

        parent: people.parent
        anchors.horizontalCenter: parent.horizontalCenter
        width: people.width
    }
    ParticipantsList {
        id: people

        parent: page.isChatShown ? sidePlace : mainPlace
        anchors.horizontalCenter: parent.horizontalCenter
        y: hint.height
        width: Math.min(parent.width, 640)
        height: parent.height - y - foot.takenHeight
    }
}
