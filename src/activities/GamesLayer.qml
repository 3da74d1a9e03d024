import QtQuick
import Tavu.Activities
import Tavu.Ui

// The games over the room. They never cover the field for messages and the microphone. When the games close, the
// keyboard goes back to the chat.
FocusScope {
    id: layer

    readonly property real composerHeight: (parent as RoomLayer)?.composerHeight ?? 0

    function back(): bool { return Games.back() }

    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true

    Loader {
        width: parent.width
        height: parent.height - layer.composerHeight
        active: Games.isOpen
        sourceComponent: GamesPanel {}
    }
}
