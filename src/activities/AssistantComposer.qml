import QtQuick
import Tavu.Activities
import Tavu.Room
import Tavu.Services
import Tavu.Ui

// The field for questions to the assistant. The next one can be written while the assistant answers.
FocusScope {
    id: composer

    required property roomTheme look
    required property AssistantChat chat
    property Item around // what is typed anywhere in this item goes into the field

    signal inputFocused

    implicitHeight: box.height + 12

    Rectangle {
        anchors.fill: parent
        color: Theme.isDarkTheme ? "#424242" : composer.look.inputBarColor

        SoftShadow { anchors.fill: parent; radius: 0; blur: 4; drop: -2; color: Theme.isDarkTheme ? "#4D000000" : "#339E9E9E" }
    }
    SendButton {
        id: send

        anchors.left: parent.left
        anchors.leftMargin: 8
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 6 + (box.leastHeight - height) / 2 // level with the field's last line
        color: composer.look.aiChatColor
        enabled: !composer.chat.isSending
        icon.name: enabled ? "send" : "hourglass-empty"
        text: Tr.t(enabled ? "ai.send" : "ai.wait")
        onClicked: composer.chat.submitAssistantMessage(box.text)
    }
    MessageField {
        id: box

        anchors.left: send.right
        anchors.leftMargin: 4
        anchors.right: parent.right
        anchors.rightMargin: 8
        y: 6
        focus: true
        placeholder: Tr.t("ai.message_hint")
        fontSize: UserSettings.fontSize
        maximumLines: 4
        makesEmoji: false // a question may contain code, in which ":)" is no smiley
        around: composer.around
        field.onActiveFocusChanged: {
            // When the menu for copying closes, the keyboard returns to the field. That must
            // not scroll the conversation.
            if (field.activeFocus && field.focusReason !== Qt.PopupFocusReason)
                composer.inputFocused()
        }
        Component.onCompleted: text = composer.chat.draft
        onTextChanged: composer.chat.draft = text
        onSubmitted: composer.chat.submitAssistantMessage(text)
    }
    Connections {
        target: composer.chat
        function onSubmitted() { box.text = "" }
    }
}
