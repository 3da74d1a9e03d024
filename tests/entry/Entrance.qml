import QtQuick
import Tavu.Ui

// Shows the pages that open while somebody enters a room.
Rectangle {
    id: entrance

    color: Theme.themePageBackgroundColor
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true
    Component.onCompleted: Dialogs.host = entrance

    Loader {
        id: page

        anchors.fill: parent
    }
    Connections {
        target: Navigator
        function onPushed(url) { page.source = url }
        function onPopped() { page.source = "" }
    }
}
