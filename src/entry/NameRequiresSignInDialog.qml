import QtQuick
import QtQuick.Layouts
import Tavu.Ui

// Tells the user that the chosen name belongs to an account. Its result is true when he wants to sign in, and false
// when he wants to choose another name.
AppDialog {
    id: dialog

    maximumWidth: 400

    AppIcon {
        Layout.alignment: Qt.AlignHCenter
        icon: "account-circle"
        size: 56
        color: Theme.primaryColor
    }
    AppText {
        Layout.fillWidth: true
        text: Tr.t("rooms.name_requires_signin_title")
        look: Theme.titleLarge
        horizontalAlignment: Text.AlignHCenter
    }
    AppText {
        Layout.fillWidth: true
        text: Tr.t("rooms.name_requires_signin_subtitle")
        color: Theme.secondaryTextColor
        lineHeight: Math.round(font.pixelSize * 1.45)
        horizontalAlignment: Text.AlignHCenter
    }

    buttons: [
        AppButton {
            Layout.preferredWidth: (dialog.availableWidth - 8) / 2
            kind: AppButton.Outlined
            text: Tr.t("rooms.name_requires_signin_cancel")
            onClicked: dialog.answered(false)
        },
        AppButton {
            Layout.preferredWidth: (dialog.availableWidth - 8) / 2
            focus: true
            text: Tr.t("rooms.name_requires_signin_action")
            onClicked: dialog.answered(true)
        }
    ]
}
