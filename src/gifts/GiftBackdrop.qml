import QtQuick
import Tavu.Ui

// A blurred and darkened picture of the room, taken once, small, and drawn large. While it is in sight the room itself
// isn't drawn, though it still takes clicks.
Item {
    id: backdrop

    required property Item room

    layer.enabled: true
    layer.smooth: true
    layer.textureSize.width: Math.ceil(width / 4)
    layer.textureSize.height: Math.ceil(height / 4)

    Rectangle { anchors.fill: parent; color: "#000000" }
    ShaderEffectSource {
        id: smaller

        width: backdrop.width / 4
        height: backdrop.height / 4
        visible: false
        sourceItem: backdrop.room
        hideSource: true
        live: false
    }
    ShaderEffectSource {
        anchors.fill: parent
        sourceItem: smaller
        live: false
        textureSize.width: Math.ceil(width / 24)
        textureSize.height: Math.ceil(height / 24)
        smooth: true
    }
    Rectangle { anchors.fill: parent; color: "#D9000000" }
    GradientBox { anchors.fill: parent; direction: GradientBox.Outwards; colors: ["#00000000", "#61000000"] }
    Rectangle {
        anchors.bottom: parent.bottom
        width: parent.width
        height: parent.height * 0.22
        gradient: Gradient {
            GradientStop { position: 0; color: "#00000000" }
            GradientStop { position: 1; color: "#B8000000" }
        }
    }
}
