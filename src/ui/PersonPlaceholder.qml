import QtQuick
import Tavu.Ui

// Stands in for a person's missing picture.
Rectangle {
    id: place

    property color accent: Theme.primaryColor

    color: Theme.tint(accent, 0.2)

    AppIcon {
        anchors.centerIn: parent
        icon: "person"
        size: place.height / 2
        color: place.accent
    }
}
