import QtQuick
import Tavu.Ui

// A small icon at the end of a person's row.
Rectangle {
    id: box

    required property string icon
    required property color accent
    property real iconSize: 14
    property string text // its meaning, for the tip and for screen readers

    implicitWidth: iconSize + 8
    implicitHeight: iconSize + 8
    radius: 6
    color: Theme.tint(accent, 0.1)
    Accessible.role: Accessible.StaticText
    Accessible.name: text

    AppIcon {
        anchors.centerIn: parent
        icon: box.icon
        size: box.iconSize
        color: box.accent
    }
}
