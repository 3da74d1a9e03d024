import QtQuick

// Lets its contents rise into place when they first appear, one entry of a list after the other.
Item {
    id: entry

    property int index: 0
    property real rise: 22
    property bool isLate: false // shown at once, as the user is scrolling to it

    implicitWidth: childrenRect.width
    implicitHeight: childrenRect.height
    opacity: 0
    transform: Translate { id: shift; y: entry.rise }

    Component.onCompleted: if (isLate) entrance.complete()

    SequentialAnimation {
        id: entrance

        running: true

        PauseAnimation { duration: entry.index % 18 * 45 } // entries far down don't wait for all before them
        ParallelAnimation {
            NumberAnimation {
                target: entry
                property: "opacity"
                to: 1
                duration: 520
                easing.type: Easing.BezierSpline
                easing.bezierCurve: [0.215, 0.61, 0.355, 1, 1, 1]
            }
            NumberAnimation {
                target: shift
                property: "y"
                to: 0
                duration: 520
                easing.type: Easing.BezierSpline
                easing.bezierCurve: [0.215, 0.61, 0.355, 1, 1, 1]
            }
            NumberAnimation {
                target: entry
                property: "scale"
                from: 0.94
                to: 1
                duration: 520
                easing.type: Easing.BezierSpline
                easing.bezierCurve: [0.175, 0.885, 0.32, 1.275, 1, 1]
            }
        }
    }
}
