import QtQuick
import Tavu.Ui

// A placeholder for a text or picture that is still loading. It fades in and out.
Rectangle {
    id: box

    implicitWidth: 120
    implicitHeight: 14
    radius: 7
    color: Theme.isDarkTheme ? "#3D3D3D" : "#E6E8EB"

    Eye { id: eye; anchors.fill: parent }
    SequentialAnimation {
        running: eye.seen
        loops: Animation.Infinite

        OpacityAnimator { target: box; from: 1; to: 0.45; duration: 700; easing.type: Easing.InOutSine }
        OpacityAnimator { target: box; from: 0.45; to: 1; duration: 700; easing.type: Easing.InOutSine }
    }
}
