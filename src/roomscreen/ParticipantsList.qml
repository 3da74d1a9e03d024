import QtQuick
import QtQuick.Templates as T
import Tavu.Chat
import Tavu.Room
import Tavu.RoomScreen
import Tavu.Ui

// The people in the room: first those who speak, then those who wait for the microphone, then all others.
ArrowKeyScroller {
    id: people

    readonly property alias count: everybody.count

    list: rows

    ListView {
        id: rows

        function showFirst() {
            positionViewAtBeginning()
            contentY = originY - topMargin
        }

        anchors.fill: parent
        anchors.leftMargin: 8
        anchors.rightMargin: bar.visible ? bar.width : 8
        clip: true
        reuseItems: false // a reused row would stay visible at its old place while it moves
        cacheBuffer: 200
        topMargin: 8
        bottomMargin: 8
        spacing: 8
        boundsBehavior: Flickable.StopAtBounds
        model: StillRows {
            id: everybody

            source: RoomController.participants
            key: "identity"
            isHeld: aim.isHolding
        }
        currentIndex: -1 // with a current row, the list would scroll along when that row moves
        T.ScrollBar.vertical: AppScrollBar {
            id: bar

            parent: people
            anchors.top: parent.top
            anchors.bottom: parent.bottom
            anchors.right: parent.right
        }

        delegate: ParticipantTile {
            id: tile

            required property bool isGone // has left the room, but stays in the list while the user aims at somebody

            function readIgnored() { isIgnored = Chat.privacy.isUserIgnored(participant.identity) }

            width: rows.width
            opacity: isGone ? 0.4 : 1
            severalSpeakers: RoomController.floor.hasSeveralSpeakers
            onParticipantChanged: readIgnored()
            Component.onCompleted: readIgnored()

            Connections {
                target: Chat.privacy
                function onChanged() { tile.readIgnored() }
            }
        }

        // Called a little later, because until it has been drawn the list changes its position whenever rows are added.
        Component.onCompleted: Qt.callLater(showFirst)
        Connections {
            target: RoomController.participants
            function onModelReset() { Qt.callLater(rows.showFirst) }
        }

        move: Transition { NumberAnimation { property: "y"; duration: 300; easing.type: Easing.InOutCubic } }
        displaced: Transition { NumberAnimation { property: "y"; duration: 300; easing.type: Easing.InOutCubic } }
    }
    ListAim { id: aim }
    StatePanel {
        anchors.fill: parent
        visible: people.count === 0
        icon: "people"
        text: Tr.t("participants.empty")
    }
}
