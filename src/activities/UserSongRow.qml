import QtQuick
import Tavu.Activities
import Tavu.Ui

// One of the user's own songs.
SongCard {
    id: row

    required property bool isPlaying
    readonly property color purple: Theme.isDarkTheme ? "#B39DDB" : "#673AB7"

    signal chosen(entry: string)

    titleLines: 2
    isMarked: isPlaying

    lead: AppIcon {
        anchors.centerIn: parent
        icon: row.isPlaying ? "graphic-eq" : "music-note"
        color: row.purple
    }
    IconButton {
        costsNothing: true
        icon.name: row.isPlaying ? "stop" : "play-arrow"
        iconSize: 26
        text: Tr.t(row.isPlaying ? "user_songs.stop" : "user_songs.play")
        color: row.isPlaying || SoundLibrary.canPlay ? row.purple : Theme.secondaryGrey
        onClicked: row.chosen("play")
    }
    IconButton {
        icon.name: "delete"
        iconSize: 22
        text: Tr.t("user_songs.delete")
        color: Theme.dangerTextColor
        onClicked: row.chosen("delete")
    }
}
