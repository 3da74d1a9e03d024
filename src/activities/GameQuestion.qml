import QtQuick
import QtWebEngine
import Tavu.Ui

// A message or a question that a game's page shows. It appears inside the games' panel and names the page it comes
// from. The game waits for the answer, the room goes on.
FocusScope {
    id: question

    property JavaScriptDialogRequest request
    readonly property bool isPrompt: request?.type === JavaScriptDialogRequest.DialogTypePrompt
    readonly property bool isAlert: request?.type === JavaScriptDialogRequest.DialogTypeAlert

    signal answered

    function answer(isYes: bool) {
        const waiting = request
        const text = field.text
        answered()
        request = null
        if (isYes)
            waiting.dialogAccept(text)
        else
            waiting.dialogReject()
    }

    visible: request !== null
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true
    onRequestChanged: {
        field.text = request?.defaultText ?? ""
        field.focus = isPrompt
        yes.focus = !isPrompt
    }
    Keys.onEscapePressed: answer(false)

    Rectangle { anchors.fill: parent; color: "#99000000" }
    MouseArea { anchors.fill: parent; hoverEnabled: true; onWheel: wheel => wheel.accepted = true }
    Rectangle {
        anchors.centerIn: parent
        width: Math.min(360, parent.width - 24)
        height: Math.min(column.height, parent.height - 24)
        radius: 16
        color: Theme.themeForegroundColor

        Flickable {
            anchors.fill: parent
            contentHeight: column.height
            boundsBehavior: Flickable.StopAtBounds
            clip: contentHeight > height

            Column {
                id: column

                x: 20
                width: parent.width - 40
                topPadding: 20
                bottomPadding: 16
                spacing: 12

                AppText {
                    width: parent.width
                    text: question.request?.securityOrigin.toString() ?? ""
                    look: Theme.bodySmall
                    color: Theme.secondaryTextColor
                    maximumLineCount: 1
                }
                AppText {
                    width: parent.width
                    text: question.request?.message ?? ""
                    look: Theme.bodyLarge
                    maximumLineCount: 12
                }
                AppTextField {
                    id: field

                    width: parent.width
                    visible: question.isPrompt
                    onAccepted: question.answer(true)
                }
                Row {
                    anchors.right: parent.right
                    spacing: 8

                    AppButton {
                        visible: !question.isAlert
                        kind: AppButton.Plain
                        text: Tr.t("common.cancel")
                        onClicked: question.answer(false)
                    }
                    AppButton {
                        id: yes

                        text: Tr.t("common.ok")
                        onClicked: question.answer(true)
                    }
                }
            }
        }
    }
}
