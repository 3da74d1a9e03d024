import QtQuick
import QtQuick.Templates as T
import Tavu.Activities
import Tavu.Ui

// The lucky wheel, and afterwards its result. It can't be closed while the wheel spins, nor by a click that was meant for
// the room, as there is no other way to it. It opens by itself,
// so none of its buttons has the keyboard: a user who is just typing would press it. Its result is true when
// a guest wants to sign in.
AppPopup {
    id: panel

    readonly property luckyWheelStatus status: LuckyWheel.status
    readonly property bool isSpinning: LuckyWheel.phase === LuckyWheel.Asking || LuckyWheel.phase === LuckyWheel.Turning
    readonly property bool hasResult: LuckyWheel.phase === LuckyWheel.Won || LuckyWheel.phase === LuckyWheel.Lost

    readonly property real largestHeight: parent ? Math.round(parent.height * 0.88) : Infinity

    dismissible: !isSpinning
    closePolicy: dismissible ? T.Popup.CloseOnEscape : T.Popup.NoAutoClose
    maximumWidth: 380
    height: Math.min(implicitHeight, largestHeight)
    horizontalPadding: 20
    topPadding: hasResult ? 4 : 18
    // In low windows the result needs some of the room below it.
    bottomPadding: hasResult ? Math.max(12, Math.min(34, largestHeight - topPadding - implicitContentHeight)) : 24

    T.Overlay.modal: Rectangle {
        color: "#B8000000"
        Behavior on opacity { NumberAnimation { duration: 150 } }

        Loader {
            anchors.fill: parent
            active: LuckyWheel.phase === LuckyWheel.Won
            sourceComponent: GradientBox {
                colors: [Theme.tint(panel.status.buttonColor, 0.18), Theme.tint(panel.status.buttonColor, 0)]
                direction: GradientBox.Outwards

                WheelConfettiPainter { anchors.fill: parent }
            }
        }
    }
    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: 900; easing.type: Easing.OutSine }
        SequentialAnimation {
            NumberAnimation { property: "scale"; from: 0; to: 1.08; duration: 120 }
            NumberAnimation { property: "scale"; to: 1; duration: 780; easing.type: Easing.OutCubic }
        }
    }

    background: GradientBox {
        radius: 28
        colors: ["#FFFFFF", panel.status.wheelBackgroundColor]
        borderColor: panel.status.wheelBorderColor
        borderWidth: 3

        SoftShadow {
            anchors.fill: parent
            z: -1
            radius: 28
            blur: 32
            drop: 0
            color: Theme.tint(panel.status.wheelBorderColor, 0.35)
        }
    }

    contentItem: Flickable {
        id: flickable

        implicitHeight: column.implicitHeight
        contentHeight: column.implicitHeight
        boundsBehavior: Flickable.StopAtBounds
        clip: contentHeight > height
        T.ScrollBar.vertical: EdgeScrollBar { popup: panel; list: flickable; ink: "#000000" }
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        Column {
            id: column

            width: flickable.width

            IconButton {
                id: cross

                anchors.right: parent.right
                enabled: panel.dismissible
                icon.name: "close"
                text: Tr.t("lucky_wheel.close")
                color: "#757575"
                onClicked: panel.close()
            }
            Loader {
                width: parent.width
                sourceComponent: panel.hasResult ? result : wheel
            }
        }
    }

    Component {
        id: wheel

        WheelView {
            largestHeight: panel.largestHeight - panel.topPadding - cross.height - panel.bottomPadding
            onSignInWanted: panel.answered(true)
        }
    }
    Component {
        id: result

        SpinResultCard {}
    }
}
