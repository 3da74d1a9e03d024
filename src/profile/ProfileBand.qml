import QtQuick
import Tavu.Ui

// The coloured band at the top of the profile's dialogs. Its colours are dark enough for white text.
GradientBox {
    id: band

    required property color accent
    readonly property color deep: Theme.blend(accent, "#000000", 0.42)

    radius: 20
    flatBottom: true
    colors: [Theme.blend(deep, accent, 0.4), deep]
}
