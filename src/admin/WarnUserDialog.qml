import QtQuick
import QtQuick.Layouts
import Tavu.Admin
import Tavu.Ui

// Lets the user write a warning to somebody. The dialog stays open until the service has accepted it.
AppDialog {
    id: dialog

    required property string name
    property string sent // what he has written since then stays, and so does the dialog
    readonly property bool isValid: Warnings.isWarningTextValid(field.text)
    readonly property Connections closing: Connections {
        target: Warnings.sending
        function onDone() { field.forget(dialog.sent) || dialog.answered(true) }
    }

    function submit() {
        if (Warnings.sending.isRunning)
            return
        sent = field.text
        Warnings.submitUserWarning(sent)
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
        placeholder: Tr.t("warning.hint")
        onTextChanged: Warnings.sending.forgetError()
        onSubmitted: dialog.submit()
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
        onClicked: dialog.submit()
    }
}
