import QtQuick
import QtQuick.Layouts
import Tavu.Entry
import Tavu.Ui

// Tells the user why he couldn't enter a room.
AppDialog {
    id: dialog

    required property joinErrorNotice notice

    maximumWidth: 420

    AppIcon {
        Layout.alignment: Qt.AlignHCenter
        icon: dialog.notice.icon
        size: 64
        color: {
            const accent = dialog.notice.accentColor
            if (!accent.valid)
                return Theme.primaryColor
            return Theme.isDarkTheme ? Theme.blend(accent, "#FFFFFF", 0.25) : accent
        }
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
        lineHeight: Math.round(font.pixelSize * 1.5)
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
