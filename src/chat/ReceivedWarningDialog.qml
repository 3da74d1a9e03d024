import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Chat
import Tavu.Ui

// A warning from the room's staff to the user. A click beside it doesn't close it.
AppDialog {
    id: dialog

    required property string senderLabel
    required property string text
    readonly property color orange: "#F57C00"

    closePolicy: T.Popup.CloseOnEscape

    AppIcon {
        Layout.alignment: Qt.AlignHCenter
        icon: "warning"
        size: 48
        color: Theme.warningColor
    }
    AppText {
        Layout.fillWidth: true
        text: Tr.t("warning.received_title")
        look: Theme.titleLarge
        horizontalAlignment: Text.AlignHCenter
    }
    AppText {
        Layout.fillWidth: true
        text: Tr.t("warning.from", { name: dialog.senderLabel })
        color: Theme.secondaryTextColor
        horizontalAlignment: Text.AlignHCenter
    }
    Rectangle {
        Layout.fillWidth: true
        Layout.topMargin: 4
        implicitHeight: warning.implicitHeight + 28
        radius: 12
        color: Theme.tint(Theme.warningColor, 0.12)

        AppText {
            id: warning

            anchors { fill: parent; margins: 14 }
            text: RowTexts.linesApart(dialog.text)
            look: Theme.bodyLarge
            horizontalAlignment: Text.AlignHCenter
        }
    }
    AppButton {
        Layout.fillWidth: true
        Layout.topMargin: 6
        focus: true
        text: Tr.t("warning.ok")
        color: dialog.orange
        onClicked: dialog.answered(true)
    }
}
