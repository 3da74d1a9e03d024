import QtQuick
import Tavu.Activities
import Tavu.Ui

// The games over the room. The place where people write and speak stays free. Once nobody plays any more, what is typed
// goes to the chat again.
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
