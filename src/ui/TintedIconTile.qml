import QtQuick
import Tavu.Ui

// An icon on a square of its own colour.
Rectangle {
    id: tile

    required property color accent
    required property string icon
    property bool highlighted: false
    property real side: 40
    property real iconSize: side > 38 ? 22 : 20

    implicitWidth: side
    implicitHeight: side
    radius: 10
    color: Theme.tint(accent, highlighted ? 0.2 : 0.1)

    AppIcon {
        anchors.centerIn: parent
        icon: tile.icon
        size: tile.iconSize
        color: Theme.isDarkTheme ? Theme.blend(tile.accent, "#FFFFFF", 0.3) : tile.accent
    }
}
