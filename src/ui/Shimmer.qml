import QtQuick
import Tavu.Ui

// A placeholder for a text or picture that is still loading. It fades in and out.
Rectangle {
    id: box

    implicitWidth: 120
    implicitHeight: 14
    radius: 7
    color: Theme.isDarkTheme ? "#3D3D3D" : "#E6E8EB"

    opacity: 0.45 + 0.55 * pulse.strength

    Pulse { id: pulse; anchors.fill: parent; rise: 700; tires: true }
}
