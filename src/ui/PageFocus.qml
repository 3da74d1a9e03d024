pragma Singleton
import QtQuick

// The item that had the focus before the first of several menus and dialogs took it.
QtObject { property Item item }
