import QtQuick
import Tavu.Activities
import Tavu.Room
import Tavu.Services
import Tavu.Ui

// Where the assistant is asked. Until it has answered, nothing can be written.
FocusScope {
    id: composer

    required property roomTheme look
    required property AssistantChat chat
    property Item around // where one can type without a click into the field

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
        anchors.bottomMargin: 6 + (box.leastHeight - height) / 2 // beside the last line
        color: composer.look.aiChatColor
        enabled: !composer.chat.isSending
        icon.name: enabled ? "send" : "hourglass-empty"
        text: Tr.t(enabled ? "ai.send" : "ai.wait")
        onClicked: composer.chat.submitAssistantMessage(box.text)
    }
    ListeningTextField {
        id: box

        anchors.left: send.right
        anchors.leftMargin: 4
        anchors.right: parent.right
        anchors.rightMargin: 8
        y: 6
        focus: true
        placeholder: Tr.t("ai.message_hint")
        fontSize: Math.max(16, Math.min(UserSettings.fontSize, 30))
        maximumLines: 4
        makesEmoji: false // a question may hold code
        around: composer.around
        field.readOnly: composer.chat.isSending
        field.onActiveFocusChanged: {
            // Whoever has copied something goes on reading where he was.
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
