pragma Singleton
import QtQuick

// What had the keyboard before the first of several menus and dialogs took it, and the page itself: in a window that isn't
// in front nothing has the keyboard.
QtObject {
    property Item item
    property Item page
}
