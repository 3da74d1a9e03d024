pragma Singleton
import QtQuick

// Who gets the focus when a menu or dialog closes and the item that had it before is hidden, see FocusReturn.qml.
QtObject {
    property Item item // had the focus before the first of the open menus and dialogs
    // Gets it when `item` is hidden, too, or missing: nothing has the focus in a background window.
    property Item fallback
}
