import QtQuick
import QtQuick.Layouts
import Tavu.Ui

// Asks for the number of an account. Its result is the text that was typed.
AppDialog {
    id: dialog

    required property string label
    required property string confirmText

    AppText {
        Layout.fillWidth: true
        text: dialog.label
        color: Theme.secondaryTextColor
    }
    AppTextField {
        id: field

        Layout.fillWidth: true
        focus: true
        placeholderText: "12345"
        horizontalAlignment: TextInput.AlignHCenter
        inputMethodHints: Qt.ImhDigitsOnly
        onAccepted: dialog.answered(text)
    }

    buttons: [
        AppButton {
            kind: AppButton.Plain
            text: Tr.t("admin.cancel")
            onClicked: dialog.close()
        },
        AppButton {
            text: dialog.confirmText
            onClicked: dialog.answered(field.text)
        }
    ]
}
