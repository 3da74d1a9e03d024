import QtQuick
import QtQuick.Templates
import Tavu.Ui

// Gives the focus back to where it was before a dialog or menu opened: to an item in another one, or to the page below,
// also when that other one is closed by now.
Connections {
    id: focusReturn

    required property Popup popup
    property Item before // in another dialog or menu
    property bool isByKeyboard: false // the user works with the keyboard, and must see where the focus goes

    function remember(item: Item) {
        const overlay = popup.Overlay.overlay
        // The focus is nowhere: another popup fades out.
        const isNobody = !item || item === overlay || item === item.Window.contentItem
        const isInPopup = !isNobody && PageFocus.isInPopup(item)
        before = isInPopup ? item : null
        isByKeyboard = !isNobody && (item["visualFocus"] ?? false)
        if (!isNobody && !isInPopup)
            PageFocus.item = item
    }

    target: popup

    function onAboutToShow() { remember(popup.parent?.Window.activeFocusItem ?? null) }
    function onAboutToHide() { giveBack() } // who types on doesn't wait until it has faded out
    function onClosed() { giveBack() } // what had the focus may have gone meanwhile

    function giveBack() {
        const takes = item => item?.visible && item.enabled
        const next = takes(before) ? before : takes(PageFocus.item) ? PageFocus.item
                   : takes(PageFocus.fallback) ? PageFocus.fallback : null
        const window = next?.Window.window
        const now = window?.activeFocusItem ?? null
        if (window && (!now || now === window.contentItem || now === popup.Overlay.overlay))
            next.forceActiveFocus(isByKeyboard ? Qt.TabFocusReason : Qt.PopupFocusReason)
    }

    readonly property Connections escapeKey: Connections {
        target: focusReturn.popup.contentItem.Keys
        function onEscapePressed(event) {
            focusReturn.isByKeyboard = true
            event.accepted = false
        }
    }
}
