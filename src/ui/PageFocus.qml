pragma Singleton
import QtQuick
import QtQuick.Templates

// Who gets the focus on the page when the last menu or dialog closes, see FocusReturn.qml.
QtObject {
    id: pageFocus

    property Item item // had the focus before the first of the open menus and dialogs
    // Gets it when `item` is hidden or missing: nothing has the focus in a background window.
    property Item fallback

    function isInPopup(focused: Item): bool {
        for (let each = focused; each; each = each.parent) {
            if (each === focused.Overlay.overlay)
                return true
        }
        return false
    }

    // For the page's own views, which can change while a dialog is open. That keeps the keyboard until it closes.
    function give(next: Item) {
        if (isInPopup(next.Window.activeFocusItem))
            pageFocus.item = next
        else
            next.forceActiveFocus()
    }
}
