import QtQuick
import Tavu.Activities
import Tavu.Ui

// One of the user's own songs.
SongCard {
    id: row

    required property bool isPlaying

    signal chosen(entry: string)

    titleLines: 2
    isMarked: isPlaying

    lead: AppIcon {
        anchors.centerIn: parent
        icon: row.isPlaying ? "graphic-eq" : "music-note"
        color: Theme.distinct("#673AB7")
    }
    IconButton {
        icon.name: row.isPlaying ? "stop" : "play-arrow"
        iconSize: 26
        text: Tr.t(row.isPlaying ? "user_songs.stop" : "user_songs.play")
        color: row.isPlaying || SoundLibrary.canPlay ? Theme.distinct("#673AB7") : Theme.secondaryGrey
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
