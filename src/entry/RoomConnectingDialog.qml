import QtQuick
import QtQuick.Layouts
import Tavu.Ui

// Stands over the screen while a room is being entered.
AppDialog {
    id: dialog

    required property string text

    dismissible: false
    maximumWidth: 320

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
        visible: false
        text: Tr.t("rooms.slow_hint")
        look: Theme.bodySmall
        horizontalAlignment: Text.AlignHCenter
        SequentialAnimation on visible {
            PauseAnimation { duration: 8000 }
            PropertyAction { value: true }
        }
    }
}
