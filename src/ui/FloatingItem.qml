import QtQuick
import Tavu.Ui

// Floats above its parent. The user drags it where he likes, also by a button in it, but never out of the parent:
//
//     FloatingItem { start: Qt.point(16, 100); width: 56; height: 56; Pressable { anchors.fill: parent } }
//
// When the parent gets smaller, or the item larger, the item is moved inside. It returns to its place when there is
// room.
Item {
    id: floating

    property point start // from the upper left corner, also in Arabic, and below what is taken there
    property real margin: 8 // the least distance to each edge
    property real takenAbove: 0 // how much of the parent's height is taken by something else, at its upper edge
    property real takenBelow: 0 // and at its lower one
    property alias draggable: drag.enabled
    property alias handle: drag.parent // the part that can be dragged, when that isn't the whole item
    property real footHeight: 0 // of the buttons at its lower edge; notices keep above them when they must cover the item
    readonly property bool isDragged: drag.active

    property point place: Qt.point(start.x, start.y + takenAbove) // where the user has put it

    function inside(wanted: point): point {
        const between = (first, value, last) => Math.max(first, Math.min(value, last))
        return parent ? Qt.point(between(margin, wanted.x, parent.width - width - margin),
                                 between(takenAbove + margin, wanted.y, parent.height - height - takenBelow - margin))
                      : wanted
    }

    x: inside(place).x
    y: inside(place).y
    Component.onCompleted: NoticePlace.addFloating(floating)
    Component.onDestruction: NoticePlace.removeFloating(floating)

    DragHandler {
        id: drag

        property point from

        target: null
        cursorShape: Qt.ClosedHandCursor // while it is dragged
        onActiveChanged: if (active) from = Qt.point(floating.x, floating.y)
        onActiveTranslationChanged: {
            if (active)
                floating.place = floating.inside(Qt.point(from.x + activeTranslation.x, from.y + activeTranslation.y))
        }
    }
}
