import QtQuick
import QtQuick.Layouts
import Tavu.Ui

// Asks for a short text. Answers what was typed.
AppDialog {
    id: dialog

    required property string text // in the field at first
    required property string placeholder
    required property string cancelText
    required property string confirmText
    property int longest: 32767 // Qt's own limit

    AppTextField {
        id: field

        Layout.fillWidth: true
        focus: true
        text: dialog.text
        placeholderText: dialog.placeholder
        longest: dialog.longest
        onAccepted: confirmButton.clicked()
    }

    buttons: [
        AppButton {
            kind: AppButton.Plain
            text: dialog.cancelText
            onClicked: dialog.close()
        },
        AppButton {
            id: confirmButton

            enabled: field.text.trim() !== "" && !field.isTooLong
            text: dialog.confirmText
            onClicked: {
                if (enabled)
                    dialog.answered(field.text)
            }
        }
    ]
}
