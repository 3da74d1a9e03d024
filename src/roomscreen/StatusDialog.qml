import QtQuick
import QtQuick.Layouts
import Tavu.RoomScreen
import Tavu.Ui

// Lets the user choose his status. Its result is the status's name, which is empty for "online".
AppDialog {
    id: dialog

    required property var presets // of {name, text}
    required property string current
    readonly property bool isTight: parent?.height < 500 // all rows are seen in the lowest window, too

    maximumWidth: 360
    icon: OwnStatus.icon("")
    iconColor: Theme.primaryColor
    title: Tr.t("room.status.dialog_title")

    Column {
        Layout.fillWidth: true

        Repeater {
            model: dialog.presets

            Pressable {
                id: row

                required property var modelData
                readonly property bool isCurrent: modelData.name === dialog.current

                width: parent?.width ?? 0
                height: dialog.isTight ? 42 : 48
                focus: isCurrent
                text: modelData.text
                Accessible.role: Accessible.RadioButton
                Accessible.checked: isCurrent
                onClicked: dialog.answered(modelData.name)
                background: Rectangle {
                    radius: Theme.radius
                    color: row.isCurrent ? Theme.tint(Theme.successColor, 0.1)
                                         : Theme.tint(Theme.primaryColor, row.hovered ? 0.08 : 0)
                }

                AppIcon {
                    id: icon

                    anchors.left: parent.left
                    anchors.leftMargin: 12
                    anchors.verticalCenter: parent.verticalCenter
                    icon: OwnStatus.icon(row.modelData.name)
                    color: OwnStatus.color(row.modelData.name)
                }
                AppText {
                    anchors.left: icon.right
                    anchors.right: check.left
                    anchors.leftMargin: 16
                    anchors.verticalCenter: parent.verticalCenter
                    text: row.text
                    look: Theme.bodyLarge
                    maximumLineCount: 1
                }
                AppIcon {
                    id: check

                    anchors.right: parent.right
                    anchors.rightMargin: 12
                    anchors.verticalCenter: parent.verticalCenter
                    visible: row.isCurrent
                    icon: "check"
                    color: Theme.successColor
                }
            }
        }
    }

    buttons: [
        AppButton {
            kind: AppButton.Plain
            text: Tr.t("room.status.cancel")
            onClicked: dialog.close()
        }
    ]
}
