import QtQuick
import Tavu.Ui

// One of the profile's counts. Each kind of count has its own entrance animation.
Item {
    id: badge

    required property var stat // see ProfileFacts.h
    property real progress // of that animation, from 0 to 1, with its easing applied
    readonly property int entrance: stat.entrance
    readonly property bool isFlipping: entrance === Tavu.ProfileStatAnimation.FlipInY

    // Moves from `first` to `over` until `progress` is 0.6, and then back to `last`.
    function bounce(first: real, over: real, last: real): real {
        return progress < 0.6 ? first + (over - first) * progress / 0.6 : over + (last - over) * (progress - 0.6) / 0.4
    }

    implicitHeight: 124

    NumberAnimation on progress {
        from: 0
        to: 1
        duration: badge.isFlipping ? 2000 : 1000
        easing.type: Easing.BezierSpline
        easing.bezierCurve: [0, 0, 0.58, 1, 1, 1]
    }

    Rectangle {
        width: parent.width
        height: parent.height
        x: badge.entrance === Tavu.ProfileStatAnimation.BounceInLeft ? badge.bounce(-800, 30, 0)
           : badge.entrance === Tavu.ProfileStatAnimation.BounceInRight ? badge.bounce(800, -30, 0) : 0
        scale: badge.entrance === Tavu.ProfileStatAnimation.BounceIn ? badge.bounce(0.1, 1.2, 1) : 1
        opacity: badge.isFlipping ? badge.progress : badge.progress > 0 ? 1 : 0
        transform: Rotation {
            origin.x: badge.width / 2
            axis { x: 0; y: 1; z: 0 }
            angle: badge.isFlipping ? 360 * (1 - badge.progress) : 0
        }
        radius: 8
        color: Theme.themeForegroundColor
        border.color: Theme.tint(Theme.themedBorderColor, 0.5)

        SoftShadow { anchors.fill: parent; z: -1; radius: 8; blur: 4; drop: 2; color: Theme.overlayShadeColor }
        Picture { id: picture; x: 6; y: 10; width: parent.width - 12; height: 60; address: badge.stat.picture; cover: false; retries: 1 }
        AppIcon { anchors.centerIn: picture; visible: picture.status === Picture.Failed; icon: "broken-image"; size: 36; color: Theme.secondaryGrey }
        AppText {
            id: label

            x: 4
            y: 73
            width: parent.width - 8
            text: badge.stat.text
            font.pixelSize: 11
            font.weight: Font.Bold
            color: Theme.themeTextColor
            horizontalAlignment: Text.AlignHCenter
            maximumLineCount: 2
        }
        AppText {
            anchors.top: label.bottom
            anchors.topMargin: 2
            width: parent.width
            text: badge.stat.value
            font.pixelSize: 12
            font.weight: Font.Bold
            color: badge.stat.color ? Theme.distinct(badge.stat.color) : Theme.adaptiveGreyTextColor
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
