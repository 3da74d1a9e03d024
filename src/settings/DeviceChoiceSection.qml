import QtQuick
import QtQuick.Layouts
import Tavu.Settings
import Tavu.Ui

// The devices of one kind, and which of them rooms use.
SettingsCard {
    id: section

    required property var devices // each {id, label, isChosen}
    required property string emptyText

    signal chosen(string id)

    AppText {
        visible: section.devices.length === 0
        text: section.emptyText
        look: Theme.bodySmall
    }
    Repeater {
        model: section.devices

        Pressable {
            id: row

            required property var modelData

            Layout.fillWidth: true
            text: modelData.label
            padding: 8
            shrink: 0.99
            radius: 8
            Accessible.role: Accessible.RadioButton
            Accessible.checked: modelData.isChosen
            onClicked: section.chosen(modelData.id)

            contentItem: RowLayout {
                spacing: 10

                AppIcon {
                    icon: row.modelData.isChosen ? "radio-button-checked" : "radio-button-unchecked"
                    size: 20
                    color: row.modelData.isChosen ? Theme.primaryColor : Theme.secondaryGrey
                }
                AppText {
                    Layout.fillWidth: true
                    text: row.text
                    font.pixelSize: 13
                    font.weight: row.modelData.isChosen ? Font.DemiBold : Font.Normal
                    maximumLineCount: 1
                }
            }
            background: Rectangle {
                radius: 8
                color: Theme.tint(Theme.primaryColor, row.down ? 0.12 : row.hovered ? 0.06 : 0)
            }
        }
    }
}
