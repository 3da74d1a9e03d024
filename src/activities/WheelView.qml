import QtQuick
import Tavu.Activities
import Tavu.Ui

// The wheel before and during a spin, and the button that spins it.
Column {
    id: view

    readonly property luckyWheelStatus status: LuckyWheel.status
    readonly property bool isSpinning: LuckyWheel.phase !== LuckyWheel.Idle
    required property real largestHeight // in low windows the wheel gets smaller, so that its button stays in sight
    readonly property real texts: (description.visible ? description.height + spacing : 0) + (notice.visible ? notice.height + spacing : 0)
    readonly property real size: Math.round(Math.max(120, Math.min(260, largestHeight - texts - spin.height - spacing - 20)))

    signal signInWanted()

    spacing: 10

    AppText {
        id: description

        width: parent.width
        visible: text !== ""
        text: view.status.description
        color: "#616161"
        horizontalAlignment: Text.AlignHCenter
    }
    Item {
        anchors.horizontalCenter: parent.horizontalCenter
        width: view.size
        height: view.size + 20

        LuckyWheelPainter {
            property real turned // progress of the spin, from 0 to 1

            y: 12
            width: view.size
            height: view.size
            status: view.status
            fontFamily: Theme.fontFamily
            rotation: LuckyWheel.rotationDegrees * turned

            NumberAnimation on turned {
                running: LuckyWheel.phase === LuckyWheel.Turning
                from: 0
                to: 1
                duration: LuckyWheel.turnDuration
                easing.type: Easing.BezierSpline
                easing.bezierCurve: [0.215, 0.61, 0.355, 1, 1, 1]
            }
        }
        WheelPointerPainter {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 36
            height: 32
            color: view.status.pointerColor
        }
    }
    AppText {
        id: notice

        width: parent.width
        visible: text !== ""
        text: LuckyWheel.notice || (view.status.isGuest ? Tr.t("lucky_wheel.guest_hint") : "")
        font.weight: Font.DemiBold
        color: "#BF360C"
        horizontalAlignment: Text.AlignHCenter
    }
    AppButton {
        id: spin

        width: parent.width
        height: 50
        radius: 16
        look: Theme.titleMedium
        color: view.status.buttonColor
        text: view.isSpinning ? "" : Tr.t(view.status.isGuest ? "lucky_wheel.guest_spin" : "lucky_wheel.spin")
        busy: view.isSpinning
        enabled: !busy && (view.status.isGuest || view.status.canSpin)
        onClicked: view.status.isGuest ? view.signInWanted() : LuckyWheel.spin()

        Rectangle { // the ground for a disabled button: the dark theme's is white, and so is the card
            anchors.fill: parent
            visible: Theme.isDarkTheme
            z: -1
            radius: 16
            color: "#14000000"
        }
    }
}
