import QtQuick
import QtQuick.Layouts
import Tavu.Ui

// Asks whether the user wants to rate the program.
AppDialog {
    id: dialog

    maximumWidth: 380

    AppIcon {
        Layout.alignment: Qt.AlignHCenter
        icon: "thumb-up"
        size: 36
        color: Theme.primaryColor
    }
    AppText {
        Layout.fillWidth: true
        text: Tr.t("rating.title")
        look: Theme.titleLarge
        font.weight: Font.Bold
        horizontalAlignment: Text.AlignHCenter
    }
    Row {
        Layout.alignment: Qt.AlignHCenter
        spacing: 4

        Repeater {
            model: 5

            AppIcon {
                icon: "star"
                size: 32
                color: "#FFC107"
            }
        }
    }
    AppText {
        Layout.fillWidth: true
        text: Tr.t("rating.message")
        color: Theme.secondaryTextColor
        horizontalAlignment: Text.AlignHCenter
    }
    AppButton {
        Layout.fillWidth: true
        Layout.topMargin: 8
        focus: true
        color: Theme.primaryColor
        text: Tr.t("rating.rate")
        onClicked: dialog.answered(true)
    }
    AppButton {
        Layout.alignment: Qt.AlignHCenter
        kind: AppButton.Plain
        text: Tr.t("rating.later")
        onClicked: dialog.answered(false)
    }
}
