pragma Singleton
import QtQuick

// A tapped room's picture flies from its card into the dialog that asks who enters.
QtObject {
    property real roomNumber: 0
    property rect start // in the window

    function leave(number: real, thumbnail: Item) {
        roomNumber = number
        start = thumbnail.mapToItem(null, 0, 0, thumbnail.width, thumbnail.height)
    }
}
