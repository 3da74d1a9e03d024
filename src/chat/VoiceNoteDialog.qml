import QtQuick
import QtQuick.Layouts
import Tavu.Chat
import Tavu.Ui

// The dialog with the button that records a voice note. It closes when the note has been sent. Closing it
// earlier discards the recording.
AppDialog {
    id: dialog

    maximumWidth: 320
    surfaceColor: Theme.isDarkTheme ? "#2D2D2D" : Theme.themeSchemeColor
    title: Tr.t("chat.voice.title")
    onAboutToHide: recorder.cancel()

    Connections {
        target: VoiceRecording
        function onSent() { dialog.answered(true) }
    }

    VoiceNoteRecorderButton {
        id: recorder

        Layout.alignment: Qt.AlignHCenter
        Layout.topMargin: 12
        focus: true
    }
    AppText {
        Layout.fillWidth: true
        text: {
            switch (VoiceRecording.state) {
            case VoiceRecording.Preparing: return Tr.t("voice.opening")
            case VoiceRecording.Recording: return Tr.t("voice.release_to_send")
            case VoiceRecording.Sending: return Tr.t("voice.sending")
            default: return Tr.t("voice.long_press_to_record")
            }
        }
        color: Theme.secondaryTextColor
        horizontalAlignment: Text.AlignHCenter
    }

    buttons: AppButton {
        kind: AppButton.Plain
        color: Theme.secondaryTextColor
        text: Tr.t("chat.voice.close")
        onClicked: dialog.close()
    }
}
