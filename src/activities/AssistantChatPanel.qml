import QtQuick
import QtQuick.Templates as T
import Tavu.Activities
import Tavu.Room
import Tavu.Ui

// The user's conversation with the assistant. It stands in place of the room's chat.
FocusScope {
    id: panel

    property Item around: panel // what is typed anywhere in this item goes into the message field
    property alias aboveInput: extras.data // other features put their bars here

    // The room's screen asks the room's chat for the same.
    readonly property alias headHeight: header.height
    readonly property alias composerHeight: composer.height
    readonly property Item messages: list

    readonly property roomTheme look: RoomController.chatTemplate.effectiveRoomTheme
    readonly property AssistantChat chat: Assistant.chat

    Rectangle {
        id: header

        width: parent.width
        height: 59
        color: panel.look.aiChatColor

        Rectangle {
            id: mark

            anchors.left: back.right
            anchors.leftMargin: 4
            anchors.verticalCenter: parent.verticalCenter
            width: 36
            height: 36
            radius: 10
            color: Theme.tint(panel.look.aiChatTextColor, 0.2)

            AppIcon { anchors.centerIn: parent; icon: "smart-toy"; size: 22; color: panel.look.aiChatTextColor }
        }
        Column {
            anchors.left: mark.right
            anchors.leftMargin: 10
            anchors.right: parent.right
            anchors.rightMargin: 16
            anchors.verticalCenter: parent.verticalCenter

            AppText {
                width: parent.width
                text: Tr.t("ai.title")
                look: Theme.titleSmall
                font.weight: Font.Bold
                color: panel.look.aiChatTextColor
                maximumLineCount: 1
            }
            AppText {
                width: parent.width
                text: Tr.t("chat.private.status")
                font.pixelSize: 12
                color: Theme.tint(panel.look.aiChatTextColor, 0.9)
                maximumLineCount: 1
            }
        }
        IconButton {
            id: back

            anchors.left: parent.left
            anchors.leftMargin: 4
            anchors.verticalCenter: parent.verticalCenter
            icon.name: "arrow-back"
            iconSize: 22
            color: panel.look.aiChatTextColor
            text: Tr.t("chat.private.back_tooltip")
            onClicked: Assistant.setAssistantChatOpen(false)
        }
    }
    Item {
        id: area

        anchors.top: header.bottom
        anchors.bottom: composer.top
        width: parent.width
        clip: true

        ChatGround { anchors.fill: parent; picture: panel.look.backgroundImage; isDark: panel.look.isDark }
        ArrowKeyScroller {
            anchors.fill: parent
            anchors.rightMargin: 10 // leaves room for the scroll bar
            list: list

            Flickable {
                id: list

                property bool follows: true // scrolls along when something new is added
                property bool hasNews: false // something was added while the user was scrolling
                readonly property bool isGliding: glide.running
                readonly property real end: Math.max(0, contentHeight - height)

                // While the user is scrolling, the list must not jump to its end.
                function showEnd() {
                    hasNews = follows && moving
                    if (follows && !isGliding && !moving)
                        contentY = end
                }
                function scrollToEndAfterFrame() {
                    follows = true
                    glide.from = contentY
                    glide.to = end
                    glide.restart()
                }

                NumberAnimation {
                    id: glide

                    target: list
                    property: "contentY"
                    duration: 250
                    easing.type: Easing.OutSine
                    onStopped: Qt.callLater(list.showEnd) // the answer may have begun during the animation
                }

                anchors.fill: parent
                contentHeight: Math.ceil(rows.height)
                pixelAligned: true
                boundsBehavior: Flickable.StopAtBounds
                T.ScrollBar.vertical: AppScrollBar {
                    parent: area
                    anchors.right: parent.right
                    height: parent.height
                    ink: Theme.isDarkTheme || panel.look.isDark ? "#FFFFFF" : Theme.themeTextColor
                }

                onMovementStarted: glide.stop()
                onMovementEnded: if (hasNews) showEnd()
                // A user who has scrolled up wants to read there.
                onContentYChanged: if (!isGliding) follows = contentY >= end - 96
                onEndChanged: Qt.callLater(showEnd)

                // A conversation has few rows. Their heights differ so much that a ListView, which only estimates
                // them, would lose its position.
                Column {
                    id: rows

                    width: list.width
                    topPadding: 4
                    bottomPadding: 8
                    spacing: 4

                    Repeater {
                        model: panel.chat.messages

                        AssistantMessage { width: rows.width; userName: panel.chat.userName; userRole: panel.chat.userRole }
                    }
                    AssistantTyping { x: 12; visible: panel.chat.isTyping; ink: panel.look.aiChatColor }
                }
            }
        }
    }
    Column {
        id: composer

        anchors.bottom: parent.bottom
        width: parent.width

        Column { id: extras; width: parent.width }
        AssistantComposer {
            width: parent.width
            look: panel.look
            chat: panel.chat
            around: panel.around
            focus: true
            onInputFocused: list.scrollToEndAfterFrame()
        }
    }
    Connections {
        target: panel.chat
        function onSubmitted() { Qt.callLater(list.scrollToEndAfterFrame) }
    }
}
