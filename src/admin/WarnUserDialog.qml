import QtQuick
import QtQuick.Layouts
import Tavu.Admin
import Tavu.Ui

// Lets the user write a warning to somebody. The dialog stays open until the service has accepted it.
AppDialog {
    id: dialog

    required property string name
    readonly property bool isValid: Warnings.isWarningTextValid(field.text)
    readonly property Connections closing: Connections {
        target: Warnings.sending
        function onDone() { dialog.answered(true) }
    }

    icon: "warning"
    iconColor: Theme.warningColor
    title: Tr.t("warning.title")
    hasCloseButton: true
    hasChanges: field.text.trim() !== ""

    AppText {
        Layout.fillWidth: true
        text: Tr.t("warning.subtitle", { name: dialog.name })
        look: Theme.bodySmall
        color: Theme.secondaryTextColor
    }
    MessageField {
        id: field

        Layout.fillWidth: true
        focus: true
        enabled: !Warnings.sending.isRunning
        placeholder: Tr.t("warning.hint")
        onTextChanged: Warnings.sending.forgetError()
        onSubmitted: Warnings.submitUserWarning(text)
    }
    TextStatus {
        Layout.fillWidth: true
        errorText: Warnings.sending.errorText
        length: field.text.trim().length
        longest: Warnings.longest
    }
    AppButton {
        Layout.fillWidth: true
        text: Warnings.sending.isRunning ? "" : Tr.t("warning.send")
        color: "#F57C00"
        busy: Warnings.sending.isRunning
        enabled: dialog.isValid && !busy
        onClicked: Warnings.submitUserWarning(field.text)
    }
}
