import QtQuick

// Around a list, so that arrow and page keys scroll it once it was pressed:
//     ArrowKeyScroller { list: people; ListView { id: people; anchors.fill: parent } }
FocusScope {
    id: scroller

    required property Flickable list
    readonly property real start: list.originY - list.topMargin
    readonly property real end: Math.max(start, list.originY + list.contentHeight + list.bottomMargin - list.height)
    signal scrolled

    function step(key: int): real {
        switch (key) {
        case Qt.Key_Down: return 80
        case Qt.Key_Up: return -80
        case Qt.Key_PageDown: return 0.85 * list.height
        case Qt.Key_PageUp: return -0.85 * list.height
        default: return 0
        }
    }

    // A list only estimates its length, so it has functions of its own for its ends.
    function jump(toStart: bool) {
        const view = list as ListView
        if (!view)
            list.contentY = toStart ? start : end
        else if (toStart === (view.verticalLayoutDirection === ListView.TopToBottom))
            view.positionViewAtBeginning()
        else
            view.positionViewAtEnd()
    }

    Keys.onPressed: event => {
        if (event.key === Qt.Key_Home || event.key === Qt.Key_End) {
            jump(event.key === Qt.Key_Home)
            scrolled()
            event.accepted = true
            return
        }
        const step = scroller.step(event.key)
        event.accepted = step !== 0
        if (event.accepted) {
            list.contentY = Math.max(start, Math.min(end, list.contentY + step))
            scrolled()
        }
    }

    PointHandler {
        parent: scroller.list // a handler outside the list wouldn't see presses in it
        onActiveChanged: if (active) scroller.forceActiveFocus(Qt.MouseFocusReason)
    }
}
