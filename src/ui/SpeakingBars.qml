import QtQuick
import Tavu.Ui

// Three bars that rise and fall, a third of a cycle apart.
Pulse {
    id: bars

    property color color

    implicitWidth: row.width
    implicitHeight: 12

    Row {
        id: row

        leftPadding: 0.8
        rightPadding: 0.8
        spacing: 1.6

        Repeater {
            model: 3

            Rectangle {
                required property int index

                y: bars.height - height
                width: 2.5
                height: 4 + 8 * (0.3 + 0.7 * Math.sin((bars.time / 600 + 0.33 * index) % 1 * Math.PI))
                radius: 1.5
                color: bars.color
            }
        }
    }
}
