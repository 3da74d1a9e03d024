import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// What dialogs and sheets have in common. It answers once; Esc, Back or a click beside it closes it without an answer.
// It stands in the middle of the window unless it is placed elsewhere. The arrow keys move the focus through it, as Tab
// does.
T.Popup {
    id: popup

    property bool dismissible: true
    property real maximumWidth: 420
    property color surfaceColor: Theme.themeSchemeColor

    // After it nothing is written anywhere until the user has chosen a field (see Letters.h): he expected one here.
    property bool endsWriting: false

    property bool hasChanges: false // changes that closing would lose: then the user is asked first
    property var afterwards: close // called when he agrees to lose them

    // How far above the window's lower edge notices are shown, so that they don't hide the popup: at the edge if there
    // is room below the popup, else above it. -1 leaves it to the page.
    property real noticeEdge: {
        if (!parent)
            return -1
        if (parent.height - y - height >= NoticePlace.room)
            return 0
        return y >= NoticePlace.room ? parent.height - y : -1
    }

    signal answered(var value)

    // For everything that closes the popup while the user may have written something, such as its cross.
    function askToLeave(next: var) {
        afterwards = next ?? close
        if (hasChanges)
            Dialogs.askToLeave(popup, {title: Tr.t("common.unsaved_title"), text: Tr.t("common.unsaved_text"), danger: true,
                                       cancelText: Tr.t("common.unsaved_stay"), confirmText: Tr.t("common.unsaved_leave")})
        else
            leave()
    }
    function leave() { afterwards.call(popup) }

    function moveFocus(forward: bool) {
        const next = contentItem.Window.activeFocusItem?.nextItemInFocusChain(forward)
        next?.forceActiveFocus(forward ? Qt.TabFocusReason : Qt.BacktabFocusReason)
    }

    // Moves the focus to the nearest item below or above. Where there is none, it goes on or back as with Tab.
    function moveUpOrDown(down: bool) {
        const item = contentItem.Window.activeFocusItem
        let best = null
        let shortest = Infinity
        let next = item?.nextItemInFocusChain(true) ?? null
        // Counted, as the chain leads back to the item only if Tab can reach it.
        for (let i = 0; next && next !== item && i < 200; ++i, next = next.nextItemInFocusChain(true)) {
            const place = next.mapToItem(item, next.width / 2, next.height / 2)
            const way = (place.y - item.height / 2) * (down ? 1 : -1)
            const length = way + Math.abs(place.x - item.width / 2) / 2
            if (way > item.height / 2 && length < shortest) {
                best = next
                shortest = length
            }
        }
        if (best)
            best.forceActiveFocus(down ? Qt.TabFocusReason : Qt.BacktabFocusReason)
        else
            moveFocus(down)
    }

    function moveSideways(event: var, toRight: bool) {
        const item = contentItem.Window.activeFocusItem
        const beside = [true, false].find(forward => {
            const place = item?.nextItemInFocusChain(forward).mapToItem(item, 0, 0)
            return place && (toRight ? place.x > 0 : place.x < 0) && Math.abs(place.y) < item.height
        })
        // In a text field these keys move the caret.
        event.accepted = beside !== undefined && item instanceof T.AbstractButton
        if (event.accepted)
            moveFocus(beside)
    }

    // A page below the popup may take the focus. It is taken back, and given to that page when the popup closes.
    function keepFocus() {
        const taker = contentItem.Window.activeFocusItem
        if (taker && taker === contentItem.parent)
            contentItem.forceActiveFocus() // else the popup would not get the arrow keys
        if (!opened || !focus || activeFocus || !taker) // a popup without `focus` leaves the keyboard to the page
            return
        for (let item = taker; item; item = item.parent) {
            if (item === T.Overlay.overlay)
                return
        }
        focusReturn.remember(taker)
        forceActiveFocus()
    }

    onActiveFocusChanged: Qt.callLater(keepFocus)
    onOpened: keepFocus()
    onVisibleChanged: visible ? NoticePlace.add(popup) : NoticePlace.remove(popup)
    Component.onDestruction: NoticePlace.remove(popup)
    x: parent ? Math.round((parent.width - width) / 2) : 0
    y: parent ? Math.round((parent.height - height) / 2) : 0
    width: Math.min(maximumWidth, parent ? parent.width - 32 : maximumWidth)
    height: Math.min(implicitHeight, parent ? parent.height - 32 : implicitHeight)
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    modal: true
    focus: true
    margins: 16
    closePolicy: dismissible && !hasChanges ? T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside : T.Popup.NoAutoClose

    readonly property FocusReturn focusReturn: FocusReturn { popup: popup }
    readonly property BackShortcut backShortcut: BackShortcut {
        enabled: popup.opened && popup.dismissible
        onActivated: popup.askToLeave()
    }

    readonly property Connections arrowKeys: Connections {
        target: popup.contentItem.Keys
        function onEscapePressed(event) {
            event.accepted = popup.dismissible && popup.hasChanges
            if (event.accepted)
                popup.askToLeave()
        }
        function onDownPressed() { popup.moveUpOrDown(true) }
        function onUpPressed() { popup.moveUpOrDown(false) }
        function onLeftPressed(event) { popup.moveSideways(event, false) }
        function onRightPressed(event) { popup.moveSideways(event, true) }
    }

    T.Overlay.modal: Rectangle {
        color: Theme.barrierColor
        Pointer.onPressed: if (popup.dismissible && popup.hasChanges) popup.askToLeave()
        Behavior on opacity { NumberAnimation { duration: 150 } }
    }
    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: 150 }
        NumberAnimation { property: "scale"; from: 0.92; to: 1; duration: 180; easing.type: Easing.OutCubic }
        // What opens by itself (without `focus`) takes no press at first, as it was meant for what stood there. Pointer
        // withholds presses from a popup until this transition ends.
        PauseAnimation { duration: popup.focus ? 0 : 700 }
    }
    exit: Transition {
        NumberAnimation { property: "opacity"; to: 0; duration: 120 }
    }
}
