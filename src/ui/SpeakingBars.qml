import QtQuick

// Three bars that rise and fall, a third of a cycle apart, for as long as they are shown.
Row {
    id: bars

    property color color
    property real phase

    height: 12
    leftPadding: 0.8
    rightPadding: 0.8
    spacing: 1.6

    NumberAnimation on phase {
        running: bars.visible
        from: 0
        to: 1
        duration: 600
        loops: Animation.Infinite
    }

    Repeater {
        model: 3

        Rectangle {
            required property int index

            y: bars.height - height
            width: 2.5
            height: 4 + 8 * (0.3 + 0.7 * Math.sin((bars.phase + 0.33 * index) % 1 * Math.PI))
            radius: 1.5
            color: bars.color
        }
    }
}
