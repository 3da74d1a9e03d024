import QtQuick
import Tavu.Activities
import Tavu.Room
import Tavu.Ui

// The games' page in a window that the user can drag, resize, maximise, and reduce to a bubble. Its sides are
// the same in every language.
Item {
    id: panel

    readonly property roomTheme look: RoomController.chatTemplate.effectiveRoomTheme
    readonly property color accent: look.appBarColor
    readonly property color ink: look.appBarIconColor
    property bool isBubble: false // follows Games.isMinimized, but only after the window has shrunk
    property real share: 1 // the window's present size compared with its full one

    Connections {
        target: Games

        function onChanged() {
            if (panel.isBubble === Games.isMinimized)
                return
            growing.stop()
            shrinking.start()
        }
    }
    NumberAnimation {
        id: shrinking

        target: panel
        property: "share"
        to: 0
        duration: 250
        easing.type: Easing.InCubic
        onFinished: {
            panel.isBubble = Games.isMinimized
            growing.start()
        }
    }
    NumberAnimation {
        id: growing

        target: panel
        property: "share"
        to: 1
        duration: 250
        easing.type: Easing.OutCubic
    }
    GamesWindow {
        visible: !panel.isBubble
        enabled: visible // an invisible page would keep the keyboard
        scale: panel.share
        accent: panel.accent
        ink: panel.ink
    }
    GamesBubble {
        visible: panel.isBubble
        scale: panel.share
        accent: panel.accent
        ink: panel.ink
    }
}
