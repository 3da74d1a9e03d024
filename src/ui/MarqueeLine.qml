import QtQuick
import Tavu.Ui

// The service's announcement in one line, which scrolls when it is longer than its place. All users get the same text,
// whatever their language. Agreed: it is taken for Arabic, so it is always set right to left.
Item {
    id: line

    property string text
    property textStyle look: Theme.bodyMedium
    property color color: look.color
    readonly property bool runs: width > 0 && metrics.width > width + 1
    property real scrolled // in pixels

    signal clicked

    implicitHeight: 20
    clip: runs

    TextMetrics {
        id: metrics

        text: line.text
        font.family: Theme.fontFamily
        font.pixelSize: line.look.size
        font.weight: line.look.weight
    }
    Row {
        x: line.width - width + Math.round(line.scrolled) // whole pixels, so that the window is drawn less often
        layoutDirection: Qt.RightToLeft
        LayoutMirroring.enabled: false
        spacing: 48

        Repeater {
            model: line.runs ? 2 : 1

            Text {
                height: line.height
                text: "\u200F" + line.text // right to left even when it begins with a Latin word
                font: metrics.font
                color: line.color
                textFormat: Text.PlainText
                verticalAlignment: Text.AlignVCenter
            }
        }
    }
    NumberAnimation on scrolled {
        running: line.runs && line.visible
        paused: running && !eye.seen
        from: 0
        to: metrics.width + 48
        duration: (metrics.width + 48) / 35 * 1000 // 35 pixels in a second
        loops: Animation.Infinite
        onStopped: line.scrolled = 0
    }
    Eye { id: eye; anchors.fill: parent; visible: line.runs }
    TapHandler { onTapped: if (tapCount === 1) line.clicked() }
}
