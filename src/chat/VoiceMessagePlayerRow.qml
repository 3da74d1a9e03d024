import QtQuick
import QtQuick.Templates as T
import Tavu.Chat
import Tavu.Ui

// A voice note in its bubble: the play button, the progress and the length. Time runs from left
// to right in every language.
Item {
    id: row

    required property voiceNote note
    readonly property bool isPlaying: player.isPlaying
    readonly property color green: "#4CAF50"

    implicitWidth: 230
    implicitHeight: 52
    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true

    VoiceNotePlayer { id: player; note: row.note }

    Pressable {
        id: button

        x: 8
        anchors.verticalCenter: parent.verticalCenter
        width: 36
        height: 36
        radius: 18
        costsNothing: true
        text: Tr.t(player.isPlaying ? "msg.voice.pause" : "msg.voice.play")
        onClicked: player.toggleVoiceMessagePlayback()

        background: Rectangle {
            radius: 18
            color: player.isPlaying ? row.green : Theme.isDarkTheme ? "#424242" : "#E0E0E0"
        }
        contentItem: Item {
            BusyIndicator { anchors.centerIn: parent; width: 18; height: 18; stroke: 2; visible: player.isPreparing }
            AppIcon {
                anchors.centerIn: parent
                visible: !player.isPreparing
                icon: player.isPlaying ? "pause" : "play-arrow"
                size: 20
                color: player.isPlaying ? "#FFFFFF" : Theme.isDarkTheme ? "#E0E0E0" : "#616161"
            }
        }
    }
    T.Slider {
        id: slider

        anchors.left: button.right
        anchors.leftMargin: 8
        anchors.right: parent.right
        anchors.rightMargin: 8
        y: 6
        height: 24
        focusPolicy: Qt.TabFocus
        Accessible.name: Tr.t("msg.voice.label")
        onMoved: player.seekAudioPlayer(value)

        Binding on value { value: player.progress; when: !slider.pressed }

        background: Rectangle {
            y: (slider.height - height) / 2
            width: slider.width
            height: 3
            radius: 1.5
            color: Theme.isDarkTheme ? "#616161" : "#E0E0E0"

            Rectangle { width: slider.visualPosition * parent.width; height: 3; radius: 1.5; color: row.green }
        }
        handle: Rectangle {
            x: slider.visualPosition * (slider.width - width)
            y: (slider.height - height) / 2
            width: 12
            height: 12
            radius: 6
            color: row.green

            FocusRing { control: slider; radius: 10 }
        }
    }

    component Time: AppText {
        anchors.top: slider.bottom
        width: Math.ceil(implicitWidth)
        font.pixelSize: 10
        color: "#9E9E9E"
    }
    Time { anchors.left: slider.left; text: player.position }
    Time { anchors.right: slider.right; text: player.duration }
}
