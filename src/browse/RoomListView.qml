import QtQuick
import QtQuick.Templates as T
import Tavu.Browse
import Tavu.Ui

// The cards of some rooms, one below the other. Only those near the window's sight exist.
ListView {
    id: list

    property real covered: 0 // the height of what floats over its lower end
    readonly property real offset: contentY - originY + topMargin
    readonly property real side: RoomsColumn.side(width)

    // Waits for the rows' places, so that a list may start further down.
    function showOffset(wanted: real) {
        forceLayout()
        contentY = originY - topMargin + Math.max(0, Math.min(wanted, contentHeight + topMargin + bottomMargin - height))
    }

    clip: true
    reuseItems: true
    cacheBuffer: 200
    topMargin: 8
    bottomMargin: 12 + covered
    spacing: 12
    boundsBehavior: Flickable.DragOverBounds
    pixelAligned: true
    T.ScrollBar.vertical: AppScrollBar {}

    delegate: Item {
        id: place

        required property roomSummary room
        required property bool isFavorite

        width: ListView.view.width
        height: 84

        RoomCard {
            x: list.side
            width: parent.width - 2 * list.side
            room: place.room
            isFavorite: place.isFavorite
            onClicked: RoomListTabs.roomChosen(room)
            onFavoriteToggled: RoomListTabs.toggleFavoriteRoom(room)
        }
    }
}
