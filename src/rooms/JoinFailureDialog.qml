import QtQuick
import QtQuick.Layouts
import Tavu.Rooms
import Tavu.Ui

// Why a room could not be entered.
AppDialog {
    id: dialog

    required property joinErrorNotice notice

    maximumWidth: 380

    AppIcon {
        Layout.alignment: Qt.AlignHCenter
        icon: dialog.notice.icon
        size: 64
        color: dialog.notice.accentColor.valid ? dialog.notice.accentColor : Theme.primaryColor
    }
    AppText {
        Layout.fillWidth: true
        text: dialog.notice.title
        look: Theme.titleLarge
        horizontalAlignment: Text.AlignHCenter
    }
    AppText {
        Layout.fillWidth: true
        visible: text !== ""
        text: dialog.notice.subtitle
        color: Theme.secondaryTextColor
        lineHeight: font.pixelSize * 1.5
        horizontalAlignment: Text.AlignHCenter
    }

    buttons: [
        AppButton {
            Layout.preferredWidth: dialog.availableWidth
            focus: true
            text: Tr.t("rooms.ok")
            onClicked: dialog.answered(true)
        }
    ]
}
