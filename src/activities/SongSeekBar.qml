import QtQuick
import Tavu.Ui

// Shows the song's position. A click on the bar moves the song there.
Item {
    id: bar

    required property real position // in ms, like the length
    required property real duration
    readonly property real share: duration > 0 ? Math.max(0, Math.min(position / duration, 1)) : 0

    signal seeked(position: real)

    implicitHeight: 32
    Accessible.role: Accessible.ProgressBar
    Accessible.name: Tr.t("user_songs.tap_to_seek")

    Rectangle {
        anchors.verticalCenter: parent.verticalCenter
        width: parent.width
        height: 6
        radius: 2
        color: Theme.isDarkTheme ? "#4A3F6B" : "#D1C4E9"

        Rectangle {
            width: Math.round(bar.share * parent.width)
            height: 6
            radius: 2
            color: Theme.isDarkTheme ? "#B39DDB" : "#5E35B1"
        }
    }
    HoverHandler { cursorShape: Qt.PointingHandCursor }
    TapHandler {
        gesturePolicy: TapHandler.WithinBounds
        onPressedChanged: {
            if (pressed && bar.width > 0)
                bar.seeked(Math.round(Math.max(0, Math.min(point.position.x / bar.width, 1)) * bar.duration))
        }
    }
}
