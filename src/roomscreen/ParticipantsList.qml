import QtQuick
import QtQuick.Templates as T
import Tavu.Chat
import Tavu.Room
import Tavu.RoomScreen
import Tavu.Ui

// Everybody in the room: first who speaks, then who waits for the microphone, then all others.
ArrowKeyScroller {
    id: people

    list: rows

    ListView {
        id: rows

        readonly property real besideBar: bar.visible ? bar.width : 8

        anchors.fill: parent
        clip: true
        reuseItems: true
        cacheBuffer: 200
        topMargin: 8
        bottomMargin: 8
        spacing: 8
        boundsBehavior: Flickable.StopAtBounds
        model: RoomController.participants
        T.ScrollBar.vertical: AppScrollBar { id: bar }

        delegate: ParticipantTile {
            id: tile

            function readIgnored() { isIgnored = Chat.privacy.isUserIgnored(participant.identity) }

            x: bar.mirrored ? rows.besideBar : 8
            width: rows.width - rows.besideBar - 8
            severalSpeakers: RoomController.floor.speakers.length > 1
            onParticipantChanged: readIgnored()
            Component.onCompleted: readIgnored()

            Connections {
                target: Chat.privacy
                function onChanged() { tile.readIgnored() }
            }
        }

        move: Transition { NumberAnimation { property: "y"; duration: 200; easing.type: Easing.OutCubic } }
        displaced: Transition { NumberAnimation { property: "y"; duration: 200; easing.type: Easing.OutCubic } }
    }
    StatePanel {
        anchors.fill: parent
        visible: rows.count === 0
        icon: "people"
        text: Tr.t("participants.empty")
    }
}
