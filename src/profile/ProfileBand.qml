import QtQuick
import Tavu.Ui

// The coloured band on top of the profile's dialogs. White is read on it, whatever the account's colour.
GradientBox {
    id: band

    required property color accent
    readonly property color deep: Theme.blend(accent, "#000000", 0.42)

    radius: 20
    flatBottom: true
    colors: [Theme.blend(deep, accent, 0.4), deep]
}
