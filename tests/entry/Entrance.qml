import QtQuick
import Tavu.Ui

// Shows the dialogs that open while somebody enters a room.
Rectangle {
    id: entrance

    color: Theme.themePageBackgroundColor
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true
    Component.onCompleted: Dialogs.host = entrance
}
