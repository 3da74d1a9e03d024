import QtQuick
import QtQuick.Layouts
import Tavu.Ui

// Changes what somebody is muted from. Its result is the name of the new kind.
AppDialog {
    id: dialog

    required property string name
    required property var types // each {id, text, color}
    required property string chosen

    icon: "edit"
    iconColor: Theme.primaryColor
    title: Tr.t("admin.edit_mute_type")

    AppText {
        Layout.fillWidth: true
        text: Tr.t("admin.edit_mute_for", {name: dialog.name})
        look: Theme.bodyLarge
    }
    Column {
        Layout.fillWidth: true

        Repeater {
            model: dialog.types

            SheetEntry {
                required property var modelData
                readonly property bool isChosen: dialog.chosen === modelData.id

                implicitHeight: 44
                focus: isChosen
                icon.name: isChosen ? "radio-button-checked" : "radio-button-unchecked"
                text: modelData.text
                color: Theme.distinct(modelData.color)
                Accessible.role: Accessible.RadioButton
                Accessible.checked: isChosen
                onClicked: dialog.chosen = modelData.id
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
            text: Tr.t("admin.save")
            onClicked: dialog.answered(dialog.chosen)
        }
    ]
}
