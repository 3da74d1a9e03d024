import QtQuick
import QtQuick.Layouts
import Tavu.Ui

// Tells the user why he was removed from the room.
AppDialog {
    id: dialog

    required property string reason

    maximumWidth: 380
    dismissible: false

    AppIcon {
        Layout.alignment: Qt.AlignHCenter
        icon: "block"
        size: 48
        color: Theme.dangerColor
    }
    AppText {
        Layout.fillWidth: true
        text: Tr.t("room.kick.title")
        look: Theme.titleLarge
        horizontalAlignment: Text.AlignHCenter
    }
    AppText {
        Layout.fillWidth: true
        text: dialog.reason
        color: Theme.secondaryTextColor
        horizontalAlignment: Text.AlignHCenter
    }

    buttons: [
        AppButton {
            Layout.preferredWidth: dialog.availableWidth
            focus: true
            text: Tr.t("room.kick.ok")
            onClicked: dialog.answered(true)
        }
    ]
}
