pragma Singleton
import QtQuick

// What had the keyboard before the first of several menus and dialogs took it.
QtObject { property Item item }
