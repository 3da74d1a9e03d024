import QtQuick
import QtQuick.Layouts
import Tavu.Ui

// Asks whether to mute or ban somebody, and for how long. Its result is the number of minutes; 0 means without an end.
AppDialog {
    id: dialog

    required property color accent
    required property string text
    required property string cancelText
    required property string confirmText
    required property var durations // entries for EntryMenu
    property string effect // what the person will no longer be able to do
    property var chosen: durations[0]

    iconColor: accent

    AppText {
        Layout.fillWidth: true
        text: dialog.text
        look: Theme.bodyLarge
    }
    AppText {
        Layout.fillWidth: true
        Layout.topMargin: 4
        text: Tr.t("participants.mute.duration_label")
        font.weight: Font.Bold
    }
    Pressable {
        id: picker

        Layout.fillWidth: true
        implicitHeight: 44
        focus: true
        text: dialog.chosen.text
        Accessible.role: Accessible.ComboBox
        onClicked: menu.toggle(picker, 0, picker.height + 4)
        background: Rectangle {
            radius: 8
            color: Theme.tint(Theme.primaryColor, picker.hovered ? 0.06 : 0)
            border.color: Theme.isDarkTheme ? "#616161" : "#E0E0E0"
        }

        AppIcon {
            id: mark

            anchors.left: parent.left
            anchors.leftMargin: 12
            anchors.verticalCenter: parent.verticalCenter
            icon: dialog.chosen.icon
            size: 18
            color: dialog.chosen.iconColor
        }
        AppText {
            anchors.left: mark.right
            anchors.right: arrow.left
            anchors.margins: 10
            anchors.verticalCenter: parent.verticalCenter
            text: picker.text
            maximumLineCount: 1
        }
        AppIcon {
            id: arrow

            anchors.right: parent.right
            anchors.rightMargin: 10
            anchors.verticalCenter: parent.verticalCenter
            icon: "arrow-drop-down"
            color: Theme.secondaryTextColor
        }
        EntryMenu {
            id: menu

            width: picker.width
            entries: dialog.durations
            onChosen: id => dialog.chosen = dialog.durations.find(duration => duration.id === id)
        }
    }
    Rectangle {
        Layout.fillWidth: true
        visible: dialog.effect !== ""
        implicitHeight: effect.implicitHeight + 20
        radius: 8
        color: Theme.tint(dialog.accent, 0.1)

        AppIcon {
            id: info

            anchors.left: parent.left
            anchors.leftMargin: 10
            anchors.verticalCenter: parent.verticalCenter
            icon: "info"
            size: 16
            color: effect.color
        }
        AppText {
            id: effect

            anchors.left: info.right
            anchors.right: parent.right
            anchors.margins: 10
            anchors.verticalCenter: parent.verticalCenter
            text: dialog.effect
            font.pixelSize: 12
            color: Theme.isDarkTheme ? Theme.blend(dialog.accent, "#FFFFFF", 0.5) : Theme.blend(dialog.accent, "#000000", 0.3)
        }
    }

    buttons: [
        AppButton {
            kind: AppButton.Plain
            text: dialog.cancelText
            onClicked: dialog.close()
        },
        AppButton {
            text: dialog.confirmText
            color: dialog.accent
            onClicked: dialog.answered(dialog.chosen.id)
        }
    ]
}
