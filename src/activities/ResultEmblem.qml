import QtQuick
import Tavu.Activities
import Tavu.Ui

// The medal above the result of a spin. It shines after a win.
Item {
    id: emblem

    required property bool hasWon
    readonly property color accent: LuckyWheel.status.buttonColor
    readonly property real phase: hasWon ? pulse.time % 2400 / 2400 : pulse.strength
    readonly property real wave: Math.sin((hasWon ? 2 : 1) * Math.PI * phase)

    Pulse { id: pulse; anchors.fill: parent; rise: 900 }

    Loader {
        anchors.fill: parent
        active: emblem.hasWon
        sourceComponent: WheelConfettiPainter { style: WheelConfettiPainter.ModalBurst }
    }
    GradientBox {
        anchors.centerIn: parent
        width: 118
        height: 118
        visible: emblem.hasWon
        radius: 59
        direction: GradientBox.Around
        colors: [Theme.tint(emblem.accent, 0), Theme.tint(emblem.accent, 0.45), "#A6FFC107", "#80FFECB3", Theme.tint(emblem.accent, 0)]
        rotation: 360 * emblem.phase
    }
    Rectangle {
        anchors.centerIn: parent
        width: 88
        height: 88
        radius: 44
        color: emblem.hasWon ? "#FFF8E1" : "#ECEFF1"
        border.width: 3
        border.color: emblem.hasWon ? "#FFCA28" : "#90A4AE"
        scale: 1 + (emblem.hasWon ? 0.08 : 0.04) * emblem.wave
        rotation: emblem.hasWon ? 0 : 0.06 * 180 / Math.PI * emblem.wave

        SoftShadow {
            anchors.fill: parent
            z: -1
            radius: 44
            blur: 18
            drop: 0
            color: emblem.hasWon ? "#59FFC107" : "#59607D8B"
        }
        Picture {
            anchors.centerIn: parent
            width: emblem.hasWon ? 42 : 38
            height: width
            emoji: emblem.hasWon ? "🏆" : "🙂"
        }
    }
    Repeater {
        model: emblem.hasWon ? 8 : 0

        AppText {
            required property int index
            readonly property real angle: index * Math.PI / 4 + 2 * Math.PI * emblem.phase

            x: emblem.width / 2 + 58 * Math.cos(angle) - width / 2
            y: emblem.height / 2 + 58 * Math.sin(angle) - height / 2
            text: "✦"
            font.pixelSize: 17
            color: "#FFA000"
            opacity: 0.65 + 0.25 * Math.sin(angle + Math.PI * emblem.phase)
        }
    }
}
