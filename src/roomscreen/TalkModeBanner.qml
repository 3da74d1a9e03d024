import QtQuick
import Tavu.Room
import Tavu.Ui

// Appears for a moment when the staff have changed whether several people may speak together.
Item {
    id: banner

    readonly property SpeakingTime stage: RoomController.speakingTime
    readonly property var colors: stage.isTalkShared ? ["#11998E", "#38EF7D"] : ["#EB3349", "#F45C43"]
    readonly property real widestPill: width - 32
    readonly property color ink: Theme.textOn(Theme.blend(colors[0], colors[1], 0.5))

    visible: stage.talkModeNotice !== ""
    implicitHeight: pill.height + 32
    clip: true

    GradientBox {
        id: pill

        readonly property real padding: 24

        x: (banner.width - width) / 2
        width: Math.min(row.implicitWidth + 2 * padding, banner.widestPill)
        height: 52
        radius: 26
        colors: banner.colors
        direction: GradientBox.Horizontal

        SoftShadow { anchors.fill: parent; radius: 26; blur: 15; drop: 5; color: Theme.tint(banner.colors[0], 0.4) }
        Row {
            id: row

            anchors.centerIn: parent
            spacing: 12

            AppIcon {
                id: sign

                anchors.verticalCenter: parent.verticalCenter
                icon: banner.stage.isTalkShared ? "groups" : "person"
                size: 24
                color: banner.ink
            }
            AppText {
                readonly property real longest: banner.widestPill - 2 * pill.padding - sign.width - row.spacing

                anchors.verticalCenter: parent.verticalCenter
                // When one line is too short, two have about the same length.
                width: implicitWidth <= longest ? implicitWidth : Math.min(longest, 0.6 * implicitWidth)
                text: banner.stage.talkModeNotice
                color: banner.ink
                font.pixelSize: 16
                font.weight: Font.Bold
                elide: Text.ElideRight
                maximumLineCount: 2
                lineHeight: Math.round(font.pixelSize * 1.2)
            }
        }
        NumberAnimation on y {
            running: banner.visible
            from: -92
            to: 8
            duration: 400
            easing.type: Easing.BezierSpline
            easing.bezierCurve: [0.175, 0.885, 0.32, 1.275, 1, 1]
        }
    }
}
