import QtQuick
import Tavu.Ui

// A number that pulses once when it changes.
AppText {
    id: count

    look: Theme.labelMedium
    font.weight: Font.Bold
    onTextChanged: pulse.restart()

    ParallelAnimation {
        id: pulse

        NumberAnimation { target: count; property: "opacity"; from: 0; to: 1; duration: 220; easing.type: Easing.OutQuad }
        NumberAnimation { target: count; property: "scale"; from: 0.92; to: 1; duration: 220; easing.type: Easing.OutQuad }
    }
}
