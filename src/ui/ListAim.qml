import QtQuick
import Tavu.Ui

// Tells whether the user aims at a row of the list around it, so that its rows hold still: with the pointer, the
// keyboard, or in a menu that he has opened from there. Pointer and keyboard count only when they have moved over the
// list, and nothing counts longer than a minute after that: who merely listens sees who is there.
HoverHandler {
    id: aim

    property bool isHolding: false
    property int count: 1 // of what one could aim at
    property bool isMoved: false
    property var before: null // the pointer's last place
    property bool hasMenu: false
    readonly property bool isDialogOpen: Dialogs.isOpen
    property bool isTabbed: false // the same for the keyboard
    readonly property Item focused: { // the item in the list on which the keyboard is
        const focused = aim.parent.Window.activeFocusItem
        let item = focused?.["visualFocus"] ? focused : null
        while (item && item !== aim.parent)
            item = item.parent
        return item ? focused : null
    }
    readonly property bool isAiming: (hovered && isMoved) || hasMenu || isTabbed

    onIsAimingChanged: {
        if (isAiming)
            isHolding = true
        else
            release.restart()
    }
    onFocusedChanged: {
        isTabbed = focused !== null
        if (isTabbed)
            resting.restart()
    }
    onIsDialogOpenChanged: hasMenu = isDialogOpen && isAiming
    onCountChanged: if (count === 0) isMoved = false // what comes now shows at once
    onPointChanged: {
        const place = point.scenePosition
        if (count > 0 && before && (before.x !== place.x || before.y !== place.y)) {
            isMoved = true
            resting.restart()
        }
        before = place
    }
    onHoveredChanged: {
        if (hovered || isDialogOpen) // a menu lies between the pointer and the list; the hand rests when it closes
            return
        before = null
        isMoved = false
    }

    // When a menu closes, the pointer needs a moment to come back to the list. Rows hold still until then.
    readonly property Timer release: Timer {
        interval: 400
        onTriggered: aim.isHolding = aim.isAiming
    }
    readonly property Timer resting: Timer {
        interval: 60000
        onTriggered: aim.isMoved = aim.isTabbed = aim.hasMenu = false
    }
}
