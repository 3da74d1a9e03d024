import QtQuick
import Tavu.Gifts
import Tavu.Ui

// A bar that compares what somebody has given with what the first has given. Its filled part glows.
Rectangle {
    id: bar

    required property real share // the filled part of the width, from 0 to 1
    required property rankColors colors
    required property real strength // of the glow; comes from Pulse

    implicitHeight: 5
    radius: 2.5
    color: "#14FFFFFF"
    clip: true

    Rectangle {
        width: parent.width * bar.share
        height: parent.height
        radius: bar.radius
        opacity: 0.45 + 0.35 * bar.strength
        gradient: Gradient {
            orientation: Gradient.Horizontal

            GradientStop { position: 0; color: bar.colors.accent }
            GradientStop { position: 0.5; color: bar.colors.glow }
            GradientStop { position: 1; color: bar.colors.accent }
        }

        SoftShadow {
            anchors.fill: parent
            radius: bar.radius
            blur: 8
            drop: 0
            color: Theme.tint(bar.colors.accent, 0.8)
        }
    }
}
