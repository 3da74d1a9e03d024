import QtQuick
import QtQuick.Layouts
import Tavu.Chat
import Tavu.Ui

// The form for an announcement to everybody in the room. It stays open until the announcement has been sent.
AppDialog {
    id: dialog

    readonly property int length: field.text.trim().length
    property string sent // what he has written since then stays, and so does the dialog
    readonly property Connections closing: Connections {
        target: AnnouncementComposer.sending
        function onDone() { field.forget(dialog.sent) || dialog.answered(true) }
    }

    function submit() {
        if (AnnouncementComposer.sending.isRunning)
            return
        sent = field.text
        AnnouncementComposer.submitAnnouncementDialog(sent, asChat.checked)
    }

    dismissible: !AnnouncementComposer.sending.isRunning
    icon: "campaign"
    iconColor: Theme.distinct("#E64A19")
    title: Tr.t("public_msg.title")
    hasCloseButton: true
    hasChanges: length > 0

    AppText {
        Layout.fillWidth: true
        text: Tr.t("public_msg.subtitle")
        look: Theme.bodySmall
        color: Theme.secondaryTextColor
    }
    MessageField {
        id: field

        Layout.fillWidth: true
        focus: true
        rightToLeft: true // Agreed: in every language
        minimumLines: 3
        placeholder: Tr.t("public_msg.hint")
        onTextChanged: AnnouncementComposer.sending.forgetError()
        onSubmitted: dialog.submit()
    }
    TextStatus {
        Layout.fillWidth: true
        errorText: AnnouncementComposer.sending.errorText
        length: dialog.length
        longest: AnnouncementComposer.longest
    }
    Rectangle {
        Layout.fillWidth: true
        implicitHeight: tile.implicitHeight + 16
        radius: Theme.radius
        color: asChat.checked ? Theme.tint(Theme.primaryColor, 0.1) : Theme.mutedSurfaceColor
        border.color: asChat.checked ? Theme.tint(Theme.primaryColor, 0.5) : Theme.themedBorderColor

        Column {
            id: tile

            anchors { left: parent.left; right: parent.right; margins: 8; verticalCenter: parent.verticalCenter }

            AppSwitch {
                id: asChat

                width: parent.width
                enabled: !AnnouncementComposer.sending.isRunning
                text: Tr.t("public_msg.send_as_chat")
            }
            AppText {
                width: parent.width
                leftPadding: 8
                rightPadding: 8
                text: Tr.t(asChat.checked ? "public_msg.send_as_chat_on" : "public_msg.send_as_chat_off")
                look: Theme.bodySmall
                color: Theme.secondaryTextColor
            }
        }
    }
    AppButton {
        Layout.fillWidth: true
        icon.name: "send"
        text: Tr.t(AnnouncementComposer.sending.isRunning ? "public_msg.sending" : "public_msg.send_to_all")
        color: "#E64A19"
        busy: AnnouncementComposer.sending.isRunning
        enabled: AnnouncementComposer.isValid(field.text) && !busy
        onClicked: dialog.submit()
    }
}
