import QtQuick
import QtQuick.Layouts
import Tavu.Ui

// Asks a speaker whom nobody can hear whether his microphone shall be opened again, or he leaves the room.
AppDialog {
    id: dialog

    maximumWidth: 380
    dismissible: false

    AppIcon {
        Layout.alignment: Qt.AlignHCenter
        icon: "mic-off"
        size: 48
        color: Theme.warningColor
    }
    AppText {
        Layout.fillWidth: true
        text: Tr.t("room.mic_stuck.title")
        look: Theme.titleLarge
        horizontalAlignment: Text.AlignHCenter
    }
    AppText {
        Layout.fillWidth: true
        text: Tr.t("room.mic_stuck.message")
        color: Theme.secondaryTextColor
        horizontalAlignment: Text.AlignHCenter
    }

    buttons: [
        AppButton {
            kind: AppButton.Plain
            text: Tr.t("room.mic_stuck.exit")
            onClicked: dialog.answered("exit")
        },
        AppButton {
            focus: true
            text: Tr.t("room.mic_stuck.retry")
            onClicked: dialog.answered("retry")
        }
    ]
}
