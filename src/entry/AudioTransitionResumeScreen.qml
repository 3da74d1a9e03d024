import QtQuick
import Tavu.Entry
import Tavu.Ui

// Shown while the user is brought back into his room after a restart for the sound.
Page {
    id: page

    // The program restarted because on the stage now only one person talks (ToSolo) or several (ToShared).
    readonly property var icons: {
        switch (SoundRestart.mode) {
        case Tavu.AudioTransitionMode.ToSolo: return ["groups", "music-note"]
        case Tavu.AudioTransitionMode.ToShared: return ["music-note", "groups"]
        default: return ["mic", "headphones"]
        }
    }

    function back() {} // the user can't close it: it ends by itself

    gradient: Gradient {
        GradientStop { position: 0; color: "#1B2A41" }
        GradientStop { position: 1; color: "#0B1220" }
    }

    Component.onCompleted: SoundRestart.resumePendingRoomRejoin()

    Pulse { id: pulse; anchors.fill: parent }
    Column {
        anchors.centerIn: parent
        width: Math.min(parent.width - 48, 420)

        Item {
            width: parent.width
            height: 168

            Rectangle {
                anchors.centerIn: parent
                width: 124
                height: 124
                radius: 62
                color: "#42A5F5"
                opacity: 0.3 + 0.3 * pulse.strength
                scale: 0.96 + 0.1 * pulse.strength

                SoftShadow { anchors.fill: parent; radius: 62; blur: 48; drop: 0; color: "#42A5F5" }
            }
            Image {
                id: picture

                anchors.centerIn: parent
                width: 112
                height: 112
                sourceSize { width: 224; height: 224 }
                source: Assets.url("icon/icon.svg")
            }
            Rectangle {
                anchors.centerIn: parent
                visible: picture.status === Image.Error
                width: 112
                height: 112
                radius: 28
                color: "#331976D2"

                AppIcon { anchors.centerIn: parent; icon: "graphic-eq"; size: 52; color: "#64B5F6" }
            }
        }
        Item { width: 1; height: 36 }
        AudioTransitionIndicator {
            anchors.horizontalCenter: parent.horizontalCenter
            sourceIcon: page.icons[0]
            targetIcon: page.icons[1]
            progress: pulse.strength
        }
        Item { width: 1; height: 28 }
        AppText {
            id: words

            width: parent.width
            text: Tr.t("rooms.audio_transition")
            color: "#FFFFFF"
            font.pixelSize: 18
            font.weight: Font.DemiBold
            font.letterSpacing: 0.3
            lineHeight: 25
            horizontalAlignment: Text.AlignHCenter
            transform: Translate { id: shift }

            ParallelAnimation {
                running: true

                NumberAnimation { target: words; property: "opacity"; from: 0; to: 1; duration: 450 }
                NumberAnimation { target: shift; property: "y"; from: 6; to: 0; duration: 450 }
            }
        }
    }
}
