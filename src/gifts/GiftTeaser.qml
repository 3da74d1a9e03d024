import QtQuick
import Tavu.Gifts
import Tavu.Ui

// Announces a gift and counts down from three.
Item {
    id: teaser

    required property Celebrations gift
    readonly property bool isCounting: gift.phase === Celebrations.Countdown
    readonly property var spring: [0.175, 0.885, 0.32, 1.275, 1, 1]

    Loader {
        anchors.fill: parent
        active: teaser.gift.isLarge
        sourceComponent: ParticleBurst {}
    }
    GradientBox {
        id: card

        x: (parent.width - width) / 2
        y: (parent.height - height) / 2 * 0.72
        width: Math.min(parent.width - 32, 400, Math.max(120, announcement.implicitWidth) + 64)
        height: Math.max(100, announcement.implicitHeight) + 64
        radius: 24
        colors: teaser.gift.isLarge ? ["#880E4F", "#E91E63", "#AD1457"] : ["#5B21B6", "#7C3AED", "#A78BFA"]

        SoftShadow {
            anchors.fill: parent
            radius: 24
            blur: 40
            drop: 16
            color: teaser.gift.isLarge ? "#66E91E63" : "#667C3AED"
        }
        Column {
            id: announcement

            anchors.centerIn: parent
            spacing: 20
            opacity: teaser.isCounting ? 0 : 1
            Behavior on opacity { NumberAnimation { duration: 400 } }

            AppIcon {
                anchors.horizontalCenter: parent.horizontalCenter
                icon: "card-giftcard"
                size: teaser.gift.isLarge ? 52 : 48
                color: "#FFFFFF"
            }
            AppText {
                width: Math.min(implicitWidth, teaser.width - 96, 336)
                text: Tr.t("gifts.incoming_teaser")
                horizontalAlignment: Text.AlignHCenter
                color: "#E6FFFFFF"
                font.pixelSize: teaser.gift.isLarge ? 22 : 18
                font.weight: Font.Bold
            }
            NumberAnimation on scale {
                from: 0.5
                to: 1
                duration: 800
                easing.type: Easing.BezierSpline
                easing.bezierCurve: teaser.spring
            }
        }
        AppText {
            id: number

            anchors.centerIn: parent
            visible: teaser.isCounting
            text: teaser.gift.countdown
            color: "#FFFFFF"
            font.pixelSize: 80
            font.weight: Font.Bold
            onTextChanged: step.restart()

            ParallelAnimation {
                id: step

                NumberAnimation { target: number; property: "opacity"; from: 0; to: 1; duration: 250 }
                NumberAnimation {
                    target: number
                    property: "scale"
                    from: 1.8
                    to: 1
                    duration: 500
                    easing.type: Easing.BezierSpline
                    easing.bezierCurve: teaser.spring
                }
            }
        }
        NumberAnimation on opacity { from: 0; to: 1; duration: 300 }
    }
}
