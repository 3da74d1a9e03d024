import QtQuick
import QtQuick.Templates as T
import Tavu.Chat
import Tavu.Room
import Tavu.Ui

// The chat's rows on the room's background. New rows appear at the bottom, and the list keeps its place while
// the user reads older ones.
Item {
    id: area

    required property roomTheme look
    readonly property bool isDark: Theme.isDarkTheme || look.isDark

    clip: true

    ChatGround { anchors.fill: parent; picture: area.look.backgroundImage; isDark: area.look.isDark }
    ArrowKeyScroller {
        id: frame

        anchors.fill: parent
        anchors.rightMargin: 10 // leaves room for the scroll bar
        list: list
        onScrolled: {
            list.follows = false
            aim.row = null
            list.settle()
        }

        ListView {
            id: list

            property bool follows: true // the list is about to scroll to a new message

            function distanceToEnd() {
                const newest = itemAtIndex(0) // exists only while it is nearly in sight
                return newest ? newest.y + newest.height - height - contentY : count > 0 ? Infinity : 0
            }
            function showEnd() {
                forceLayout() // otherwise it doesn't know yet how high its rows have become
                positionViewAtBeginning()
                // The margin below the newest row is still missing, unless all rows fit into the list.
                contentY += Math.min(0, distanceToEnd()) + bottomMargin
            }
            function settle() {
                if (glide.running || (aim.row && !moving))
                    return
                if (!moving) { // while the user is scrolling, a new message must not move the list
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
            // When a row gets higher, all rows above it move up. A user who reads older messages must still
            // find them in the same place.
            function keepPlace(row: Item, growth: real) {
                if (Chat.feed.isAtEnd)
                    follow()
                else if (row.y + growth >= contentY) // whether it was in sight before
                    contentY -= growth
            }
            function returnToEnd() {
                aim.row = null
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
                onStopped: list.settle() // messages may have arrived during the animation
            }

            // A change of the list's size would stop its scrolling, so it waits until that has ended.
            Binding on width { value: frame.width; when: !list.moving; restoreMode: Binding.RestoreNone }
            Binding on height {
                value: frame.height - Notices.height // keeps the newest message above the notices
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
            currentIndex: -1 // otherwise the list would keep the current row alive out of sight
            delegate: ChatRow {
                id: row

                required property int index
                property real knownHeight: -1 // -1 until the row is complete

                width: list.width
                look: area.look
                // A voice note goes on while its row is out of sight, where the list deletes the others.
                onIsPlayingChanged: DelegateModel.inPersistedItems = isPlaying
                Component.onCompleted: knownHeight = height
                onHeightChanged: {
                    if (knownHeight < 0)
                        return
                    if (list.itemAtIndex(index) === row) // not while it is out of sight
                        list.keepPlace(row, height - knownHeight)
                    knownHeight = height
                }
            }
            T.ScrollBar.vertical: AppScrollBar {
                parent: area
                anchors.right: parent.right
                height: parent.height
                ink: area.isDark ? "#FFFFFF" : Theme.themeTextColor
                onPressedChanged: aim.row = null
            }

            onMovementStarted: aim.row = null
            onMovementEnded: {
                follows = follows && Chat.feed.isAtEnd
                settle()
            }
            onContentYChanged: Qt.callLater(settle)
            onCountChanged: follow()
            onHeightChanged: follow()
            onWidthChanged: follow()

            // While the user moves the pointer to a row, new messages wait below the others, so that he hits it. But they
            // don't wait for a hand that never rests.
            HoverHandler {
                id: aim

                property Item row: null
                property real rowPlace // its distance to the list's upper edge
                property real rowHeight
                property real lastY: -1

                parent: list
                onPointChanged: {
                    const place = list.mapFromItem(null, point.scenePosition.x, point.scenePosition.y)
                    if (!hovered || list.moving || glide.running || place.y === lastY)
                        return
                    lastY = place.y
                    row = list.itemAt(place.x, place.y + list.contentY)
                    rowHeight = row ? row.height : 0
                    rowPlace = row ? row.y - list.contentY : 0
                    rest.start()
                }
                onRowChanged: if (!row) Qt.callLater(list.settle) // goes to what came meanwhile
            }
            Timer { id: rest; interval: 1000; onTriggered: aim.row = null }
            Connections {
                target: aim.row

                function onYChanged() {
                    if (aim.row.height === aim.rowHeight)
                        list.contentY = aim.row.y - aim.rowPlace
                    else
                        aim.row = null // he has unfolded it
                }
            }
            Connections {
                target: Chat.feed

                function onModelReset() { // another conversation was opened
                    aim.row = null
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
