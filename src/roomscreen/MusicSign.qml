import QtQuick
import Tavu.Ui

// Tells that the room's own music is playing.
Row {
    id: sign

    required property color color

    spacing: 6

    AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: "music-note"; size: 18; color: sign.color }
    SpeakingBars { anchors.verticalCenter: parent.verticalCenter; color: sign.color }
    AppText {
        anchors.verticalCenter: parent.verticalCenter
        text: Tr.t("room.music_playing")
        font.pixelSize: 14
        font.weight: Font.Medium
        color: sign.color
    }
}
