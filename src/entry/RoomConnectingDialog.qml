import QtQuick
import QtQuick.Layouts
import Tavu.Ui

// Covers the screen while a room is being entered.
AppDialog {
    id: dialog

    required property string text
    required property bool canCancel
    property bool isSlow

    dismissible: false
    maximumWidth: 320

    SequentialAnimation on isSlow {
        PauseAnimation { duration: 8000 }
        PropertyAction { value: true }
    }
    BusyIndicator {
        Layout.alignment: Qt.AlignHCenter
    }
    AppText {
        Layout.fillWidth: true
        Layout.topMargin: 4
        text: dialog.text
        horizontalAlignment: Text.AlignHCenter
    }
    AppText {
        Layout.fillWidth: true
        visible: dialog.isSlow
        text: Tr.t("rooms.slow_hint")
        look: Theme.bodySmall
        horizontalAlignment: Text.AlignHCenter
    }

    buttons: [
        AppButton {
            focus: true
            visible: dialog.canCancel
            kind: AppButton.Plain
            text: Tr.t("common.cancel")
            onClicked: dialog.answered(true)
        }
    ]
}
