pragma Singleton
import QtQuick

// When a room is tapped, its picture moves from the card into the dialog that opens. The card stores its place here,
// and the dialog begins the movement there.
QtObject {
    property real roomNumber: 0
    property rect start // in the window

    function leave(number: real, thumbnail: Item) {
        roomNumber = number
        start = thumbnail.mapToItem(null, 0, 0, thumbnail.width, thumbnail.height)
    }
}
