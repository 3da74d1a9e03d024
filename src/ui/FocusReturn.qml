import QtQuick
import QtQuick.Templates as T

// Gives the keyboard back to what had it before a dialog or menu opened.
Connections {
    required property T.Popup popup
    property Item before

    target: popup

    function onAboutToShow() { before = popup.parent?.Window.activeFocusItem ?? null }
    function onClosed() {
        const window = before?.Window.window
        if (window && (!window.activeFocusItem || window.activeFocusItem === window.contentItem))
            before.forceActiveFocus(Qt.PopupFocusReason)
    }
}
