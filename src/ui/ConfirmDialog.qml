import QtQuick
import QtQuick.Layouts
import Tavu.Ui

// A question that is answered by yes or no.
AppDialog {
    id: dialog

    property string text
    property string cancelText: Tr.t("common.cancel")
    property string confirmText: Tr.t("common.ok")
    property bool danger: false // Enter then cancels
    property alias confirmColor: confirmButton.color

    AppText {
        Layout.fillWidth: true
        visible: text !== ""
        text: dialog.text
        color: Theme.secondaryTextColor
        look: Theme.bodyLarge
    }

    buttons: [
        AppButton {
            focus: dialog.danger
            kind: AppButton.Plain
            text: dialog.cancelText
            visible: text !== ""
            onClicked: dialog.answered(false)
        },
        AppButton {
            id: confirmButton

            focus: !dialog.danger
            text: dialog.confirmText
            danger: dialog.danger
            onClicked: dialog.answered(true)
        }
    ]
}
