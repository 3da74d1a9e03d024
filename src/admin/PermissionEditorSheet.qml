import QtQuick
import Tavu.Admin
import Tavu.Ui

// What somebody may do in the room. Answers the mask.
BottomSheet {
    id: sheet

    required property PermissionEditor editor

    onAboutToShow: editor.goWith(sheet)

    Item {
        width: parent.width
        height: Math.max(title.height, all.height)

        Column {
            id: title

            anchors.left: parent.left
            anchors.right: all.left
            anchors.rightMargin: 8
            anchors.verticalCenter: parent.verticalCenter

            AppText {
                width: parent.width
                text: Tr.t("admin.customize_permissions")
                look: Theme.titleMedium
            }
            AppText {
                width: parent.width
                text: Tr.t("admin.define_permissions")
                look: Theme.bodySmall
            }
        }
        AppButton {
            id: all

            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            kind: AppButton.Plain
            text: Tr.t(sheet.editor.hasAll ? "admin.deselect_all" : "admin.select_all")
            onClicked: sheet.editor.toggleAll()
        }
    }
    Repeater {
        model: sheet.editor.groups

        Column {
            id: group

            required property var modelData
            readonly property color accent: Theme.distinct(modelData.color)

            width: parent?.width ?? 0

            Row {
                height: 32
                spacing: 8
                LayoutMirroring.enabled: Tr.rightToLeft
                width: parent.width

                AppIcon {
                    anchors.verticalCenter: parent.verticalCenter
                    icon: group.modelData.icon
                    size: 20
                    color: group.accent
                }
                AppText {
                    anchors.verticalCenter: parent.verticalCenter
                    text: group.modelData.text
                    look: Theme.titleSmall
                    color: group.accent
                }
            }
            Repeater {
                model: group.modelData.entries

                AppSwitch {
                    required property var modelData

                    width: group.width
                    text: modelData.text
                    checked: (sheet.editor.mask & modelData.bit) !== 0
                    onToggled: {
                        sheet.editor.set(modelData.bit, checked)
                        checked = Qt.binding(() => (sheet.editor.mask & modelData.bit) !== 0)
                    }
                }
            }
        }
    }
    Row {
        width: parent.width
        spacing: 12

        AppButton {
            width: (parent.width - parent.spacing) / 3
            kind: AppButton.Outlined
            text: Tr.t("admin.cancel")
            onClicked: sheet.close()
        }
        AppButton {
            width: (parent.width - parent.spacing) * 2 / 3
            text: Tr.t("admin.save_permissions")
            color: "#667EEA"
            onClicked: sheet.answered(sheet.editor.mask)
        }
    }
}
