import QtQuick

// Around a list, so that arrow and page keys scroll it once it was pressed:
//     ArrowKeyScroller { list: people; ListView { id: people; anchors.fill: parent } }
FocusScope {
    id: scroller

    required property Flickable list
    readonly property real start: list.originY - list.topMargin
    readonly property real end: Math.max(start, list.originY + list.contentHeight + list.bottomMargin - list.height)

    function step(key: int): real {
        switch (key) {
        case Qt.Key_Down: return 80
        case Qt.Key_Up: return -80
        case Qt.Key_PageDown: return 0.85 * list.height
        case Qt.Key_PageUp: return -0.85 * list.height
        case Qt.Key_Home: return start - list.contentY
        case Qt.Key_End: return end - list.contentY
        default: return 0
        }
    }

    Keys.onPressed: event => {
        const step = scroller.step(event.key)
        event.accepted = step !== 0
        if (event.accepted)
            list.contentY = Math.max(start, Math.min(end, list.contentY + step))
    }

    PointHandler { onActiveChanged: if (active) scroller.forceActiveFocus(Qt.MouseFocusReason) }
}
