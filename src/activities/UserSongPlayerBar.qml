import QtQuick
import Tavu.Activities
import Tavu.Ui

// Controls the song that the user plays to the room. Only he sees it. Its time runs from left
// to right in every language.
Rectangle {
    id: bar

    readonly property OwnSong song: SoundLibrary.ownSong
    readonly property color ink: Theme.isDarkTheme ? "#D1C4E9" : "#4527A0"
    readonly property color faintInk: Theme.isDarkTheme ? "#9E8FC7" : "#7E57C2"
    property real position

    function look() { position = song.position() }

    implicitHeight: 62
    visible: song.isShown
    color: Theme.isDarkTheme ? "#2A2340" : "#EDE7F6"
    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true
    onVisibleChanged: look()

    Connections {
        target: bar.song

        function onChanged() { bar.look() }
    }
    Pulse {
        anchors.fill: parent
        visible: !bar.song.isPaused
        onStepped: bar.look()
    }
    component Control: IconButton {
        anchors.verticalCenter: parent.verticalCenter
        enabled: !bar.song.isBusy
        color: bar.ink
    }
    Row {
        id: controls

        x: 4
        y: 2
        height: 42

        Control {
            costsNothing: true
            icon.name: bar.song.isPaused ? "play-arrow" : "pause"
            iconSize: 28
            width: 40
            text: Tr.t(bar.song.isPaused ? "user_songs.play" : "user_songs.pause")
            onClicked: bar.song.toggleUserSongPaused()
        }
        Control {
            icon.name: "stop"
            iconSize: 26
            width: 38
            text: Tr.t("user_songs.stop")
            color: Theme.distinct("#D32F2F")
            onClicked: bar.song.stopUserSong()
        }
        Control {
            costsNothing: true
            icon.name: "replay-10"
            iconSize: 22
            width: 32
            text: Tr.t("user_songs.seek_back")
            onClicked: bar.song.seekRoomSongBy(-10000)
        }
    }
    SongSeekBar {
        anchors.left: controls.right
        anchors.leftMargin: 4
        anchors.right: forward.left
        anchors.rightMargin: 4
        anchors.verticalCenter: controls.verticalCenter
        enabled: !bar.song.isBusy
        position: bar.position
        duration: bar.song.duration > 0 ? bar.song.duration : 60000 // of a song of unknown length: its first minute
        onSeeked: position => bar.song.seekRoomSong(position)
    }
    Item {
        id: forward

        anchors.right: parent.right
        anchors.rightMargin: 8
        y: controls.y
        width: 32
        height: controls.height

        Control {
            costsNothing: true
            icon.name: "forward-10"
            iconSize: 22
            width: 32
            text: Tr.t("user_songs.seek_forward")
            onClicked: bar.song.seekRoomSongBy(10000)
        }
    }

    component Words: AppText {
        y: 42
        width: Math.ceil(implicitWidth)
        font.pixelSize: 11
        color: bar.faintInk
    }
    Words { x: 12; text: bar.song.formatTime(bar.position); color: bar.ink }
    Words { anchors.horizontalCenter: parent.horizontalCenter; text: Tr.t("user_songs.tap_to_seek"); font.pixelSize: 10 }
    Words { anchors.right: parent.right; anchors.rightMargin: 12; text: bar.song.duration > 0 ? bar.song.formatTime(bar.song.duration) : "--:--" }
}
