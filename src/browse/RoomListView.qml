import QtQuick
import QtQuick.Templates as T
import Tavu.Browse
import Tavu.Ui

// A list of rooms. Only the cards in sight and near it exist.
GridView {
    id: list

    property alias rooms: still.source
    property bool isIncomplete: false // there may be more rooms of this kind that aren't loaded
    readonly property real offset: contentY - originY + topMargin
    readonly property int columns: RoomsGrid.columns(width)

    // Restores the list's scroll position, once its rows have been laid out.
    function showOffset(wanted: real) {
        forceLayout()
        contentY = originY - topMargin + Math.max(0, Math.min(wanted, contentHeight + topMargin + bottomMargin - height))
    }

    function moveKeyboard(steps: int) {
        const next = currentIndex + steps
        if (next < 0 || next >= count)
            return
        positionViewAtIndex(next, GridView.Contain)
        itemAtIndex(next).forceActiveFocus(Qt.TabFocusReason)
    }

    clip: true
    reuseItems: !sorting.running // a reused card would stay visible at its old place while it moves
    model: StillRows {
        id: still

        key: "roomNumber"
        isHeld: aim.isHolding
        onHeldChanged: if (!isHeld) sorting.restart()
    }
    cacheBuffer: 200
    topMargin: 8
    cellWidth: Math.floor(width / columns)
    cellHeight: 84 + RoomsGrid.gap
    boundsBehavior: Flickable.DragOverBounds
    pixelAligned: true
    T.ScrollBar.vertical: AppScrollBar {}

    highlightFollowsCurrentItem: false
    keyNavigationEnabled: false // it would move the focus without showing where it is
    Keys.onDownPressed: moveKeyboard(columns)
    Keys.onUpPressed: moveKeyboard(-columns)
    Keys.onLeftPressed: moveKeyboard(Tr.rightToLeft ? 1 : -1)
    Keys.onRightPressed: moveKeyboard(Tr.rightToLeft ? -1 : 1)

    move: Transition { enabled: sorting.running; NumberAnimation { properties: "x,y"; duration: 300; easing.type: Easing.InOutCubic } }
    displaced: Transition { enabled: sorting.running; NumberAnimation { properties: "x,y"; duration: 300; easing.type: Easing.InOutCubic } }

    delegate: FocusScope {
        id: place

        required property int index
        required property roomSummary room
        required property bool isFavorite
        required property bool isGone // it has left the list while the rows were held

        width: list.cellWidth
        height: 84
        opacity: isGone ? 0.4 : 1
        onActiveFocusChanged: if (activeFocus) list.currentIndex = index

        RoomCard {
            anchors.left: parent.left
            anchors.leftMargin: RoomsGrid.inset(list.width, place.index)
            width: RoomsGrid.cardWidth(list.width)
            focus: true
            room: place.room
            isFavorite: place.isFavorite
            onClicked: RoomListTabs.roomChosen(room)
            onFavoriteToggled: RoomListTabs.toggleFavoriteRoom(room)
        }
    }
    footer: Item {
        width: list.width
        height: list.isIncomplete ? rest.height + 16 : 0

        RestOfRooms {
            id: rest

            visible: list.isIncomplete
            width: parent.width
        }
    }

    ListAim { id: aim; parent: list }
    Timer { id: sorting; interval: 400 } // runs while the rows that were held move to their new places
}
