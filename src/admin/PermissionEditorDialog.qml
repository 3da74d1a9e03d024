import QtQuick
import QtQuick.Layouts
import Tavu.Admin
import Tavu.Ui

// Chooses what somebody may do in the room. Its result is the mask of rights.
AppDialog {
    id: dialog

    required property PermissionEditor editor

    maximumWidth: 520
    icon: "tune"
    iconColor: Theme.distinct("#667EEA")
    title: Tr.t("admin.customize_permissions")
    onAboutToShow: editor.setOwner(dialog)

    AppText {
        Layout.fillWidth: true
        visible: text !== ""
        text: dialog.editor.name
        look: Theme.titleMedium
        maximumLineCount: 2
    }
    RowLayout {
        Layout.fillWidth: true

        AppText {
            Layout.fillWidth: true
            text: Tr.t("admin.define_permissions")
            color: Theme.secondaryTextColor
        }
        AppButton {
            kind: AppButton.Plain
            text: Tr.t(dialog.editor.hasAll ? "admin.deselect_all" : "admin.select_all")
            onClicked: dialog.editor.toggleAll()
        }
    }
    Repeater {
        model: dialog.editor.groups

        Column {
            id: group

            required property var modelData
            readonly property color accent: Theme.distinct(modelData.color)

            Layout.fillWidth: true

            Item {
                width: parent.width
                height: 32

                AppIcon {
                    id: mark

                    anchors.left: parent.left
                    anchors.verticalCenter: parent.verticalCenter
                    icon: group.modelData.icon
                    size: 20
                    color: group.accent
                }
                AppText {
                    anchors.left: mark.right
                    anchors.leftMargin: 8
                    anchors.right: parent.right
                    anchors.verticalCenter: parent.verticalCenter
                    text: group.modelData.text
                    look: Theme.titleSmall
                    color: group.accent
                }
            }
            Repeater {
                model: group.modelData.entries

                AppSwitch {
                    id: entry

                    required property var modelData
                    readonly property bool isGiven: (dialog.editor.mask & modelData.bit) !== 0

                    width: group.width
                    text: modelData.text
                    checked: isGiven
                    onToggled: {
                        dialog.editor.set(modelData.bit, checked)
                        // The editor may have left the right as it was, and `isGiven` then tells of no change.
                        checked = Qt.binding(() => entry.isGiven)
                    }
                }
            }
        }
    }

    buttons: [
        AppButton {
            kind: AppButton.Plain
            text: Tr.t("admin.cancel")
            onClicked: dialog.close()
        },
        AppButton {
            text: Tr.t("admin.save_permissions")
            color: "#667EEA"
            onClicked: dialog.answered(dialog.editor.mask)
        }
    ]
}
