import QtQuick
import QtQuick.Templates as T
import Tavu.Chat
import Tavu.Room
import Tavu.Ui

// The rows above the room's picture. The list grows from the bottom and stays where the user reads.
Item {
    id: area

    required property roomTheme look
    readonly property bool isDark: Theme.isDarkTheme || look.isDark

    clip: true

    ChatGround { anchors.fill: parent; picture: area.look.backgroundImage; isDark: area.look.isDark }
    ArrowKeyScroller {
        id: frame

        anchors.fill: parent
        anchors.rightMargin: 10 // beside the scroll bar
        list: list

        ListView {
            id: list

            property bool follows: true // what is new

            function distanceToEnd() {
                const newest = itemAtIndex(0)
                return newest ? newest.y + newest.height - height - contentY : count > 0 ? Infinity : 0
            }
            function showEnd() {
                positionViewAtBeginning()
                contentY += Math.min(0, distanceToEnd()) + bottomMargin // few rows have their margin already
            }
            function settle() {
                if (glide.running)
                    return
                if (!moving) { // nobody is held back who turns the wheel just when a message comes
                    if (follows || distanceToEnd() < -bottomMargin - 1)
                        showEnd()
                    follows = false
                }
                Chat.feed.isAtEnd = distanceToEnd() <= 100
            }
            function follow() {
                follows = follows || Chat.feed.isAtEnd
                Qt.callLater(settle)
            }
            // A row grows upwards here; but who reads older messages wants to find them where they were.
            function keepPlace(row: Item, growth: real) {
                if (!Chat.feed.isAtEnd && row.y + growth >= contentY) // its place before
                    contentY -= growth
            }
            function returnToEnd() {
                const way = Chat.feed.isAtEnd ? 0 : Math.min(distanceToEnd(), height)
                Chat.feed.isAtEnd = true
                follow()
                if (way > 0) {
                    showEnd()
                    glide.from = contentY - way
                    glide.to = contentY
                    glide.restart()
                }
            }

            NumberAnimation {
                id: glide

                target: list
                property: "contentY"
                duration: 300
                easing.type: Easing.OutSine
                onStopped: list.settle() // something may have come meanwhile
            }

            // A change of its size would end what the wheel has begun, so it waits.
            Binding on width { value: frame.width; when: !list.moving; restoreMode: Binding.RestoreNone }
            Binding on height {
                value: frame.height - Notices.height // nobody misses what is new
                when: !list.moving
                restoreMode: Binding.RestoreNone
            }

            pixelAligned: true
            topMargin: 4
            bottomMargin: 4
            spacing: 4
            model: Chat.feed
            verticalLayoutDirection: ListView.BottomToTop
            boundsBehavior: Flickable.StopAtBounds
            cacheBuffer: Math.max(0, height / 2)
            currentIndex: -1 // or that row would stay alive
            delegate: ChatRow {
                id: row

                property real knownHeight: -1 // until it is made

                width: list.width
                look: area.look
                Component.onCompleted: knownHeight = height
                onHeightChanged: {
                    if (knownHeight < 0)
                        return
                    list.keepPlace(row, height - knownHeight)
                    knownHeight = height
                }
            }
            T.ScrollBar.vertical: AppScrollBar {
                parent: area
                anchors.right: parent.right
                height: parent.height
                ink: area.isDark ? "#FFFFFF" : Theme.themeTextColor
            }

            onMovementEnded: {
                follows = follows && Chat.feed.isAtEnd
                settle()
            }
            onContentYChanged: Qt.callLater(settle)
            onCountChanged: follow()
            onHeightChanged: follow()
            onWidthChanged: follow()

            Connections {
                target: Chat.feed

                function onModelReset() { // another conversation
                    glide.stop()
                    list.cancelFlick()
                    list.follows = true
                    Qt.callLater(list.settle)
                }
            }
            Connections {
                target: Chat.outgoing

                function onSent() { list.returnToEnd() }
            }
        }
    }
    Rectangle {
        anchors.centerIn: parent
        width: Math.min(parent.width - 32, hint.implicitWidth + 48)
        height: hint.height + 112
        radius: 16
        visible: list.count === 0
        color: area.isDark ? "#80000000" : "#CCFFFFFF"

        AppIcon {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 24
            icon: "chat-bubble-outline"
            size: 48
            color: area.isDark ? "#99FFFFFF" : "#9E9E9E"
        }
        AppText {
            id: hint

            x: 24
            y: 88
            width: parent.width - 48
            text: Tr.t("chat.empty_messages")
            color: area.isDark ? "#B3FFFFFF" : "#757575"
            horizontalAlignment: Text.AlignHCenter
        }
    }
    Pressable {
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 16
        visible: Chat.feed.newMessageCount > 0
        horizontalPadding: 16
        verticalPadding: 8
        radius: 20
        onClicked: list.returnToEnd()

        contentItem: Row {
            spacing: 6

            AppIcon { icon: "arrow-downward"; size: 18; color: Theme.textOn(area.look.primaryColor) }
            AppText {
                text: Tr.t("chat.new_messages", {count: Chat.feed.newMessageCount})
                font.pixelSize: 13
                font.weight: Font.Bold
                color: Theme.textOn(area.look.primaryColor)
            }
        }
        background: Rectangle {
            radius: 20
            color: area.look.primaryColor

            SoftShadow { anchors.fill: parent; radius: 20; blur: 8; drop: 2; color: "#33000000" }
        }
    }
}
