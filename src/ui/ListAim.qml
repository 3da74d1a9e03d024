import QtQuick
import Tavu.Ui

// Whether somebody aims at a row of the list in which this stands, so that its rows hold still: with the pointer, by the
// keyboard, or in a menu that he has opened from there. A pointer that only lies there doesn't count: it has to move, and
// when it has lain for long the list is sorted, too.
HoverHandler {
    id: aim

    property bool isHolding: false
    property bool isMoved: false
    property var before: null // where it was
    property bool hasMenu: false
    readonly property bool hasKeyboard: {
        let item = aim.parent.Window.activeFocusItem
        if (!item?.visualFocus)
            return false
        while (item && item !== aim.parent)
            item = item.parent
        return item !== null
    }
    readonly property bool isAiming: (hovered && isMoved) || hasMenu || hasKeyboard

    onIsAimingChanged: {
        if (isAiming)
            isHolding = true
        else
            release.restart()
    }
    onPointChanged: {
        const place = point.scenePosition
        if (before && (before.x !== place.x || before.y !== place.y)) {
            isMoved = true
            resting.restart()
        }
        before = place
    }
    onHoveredChanged: {
        if (hovered)
            return
        before = null
        isMoved = false
    }

    // Between a menu and the list below it nobody aims for a moment.
    readonly property Timer release: Timer {
        interval: 400
        onTriggered: aim.isHolding = aim.isAiming
    }
    readonly property Timer resting: Timer {
        interval: 60000
        onTriggered: aim.isMoved = false
    }
    readonly property Connections dialogs: Connections {
        target: Dialogs
        function onIsOpenChanged() { aim.hasMenu = Dialogs.isOpen && aim.isAiming }
    }
}
