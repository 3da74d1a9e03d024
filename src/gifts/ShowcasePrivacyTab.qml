import QtQuick
import QtQuick.Templates as T
import Tavu.Gifts
import Tavu.Ui

// What others see of the user's gifts.
Flickable {
    id: tab

    required property GiftShowcase showcase

    contentHeight: column.height
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: AppScrollBar {}

    Column {
        id: column

        width: tab.width
        spacing: 8

        ShowcaseTitle { width: parent.width; title: Tr.t("gifts.showcase.privacy_title"); hint: Tr.t("gifts.showcase.privacy_subtitle") }
        Repeater {
            model: tab.showcase.privacy.length

            Rectangle {
                id: choice

                required property int index
                readonly property var entry: tab.showcase.privacy[index]

                x: 20
                width: column.width - 40
                height: toggle.height
                radius: Theme.radius
                color: Theme.themeForegroundColor
                border.color: Theme.tint(Theme.themedBorderColor, Theme.isDarkTheme ? 0.5 : 1)

                AppSwitch {
                    id: toggle

                    width: parent.width
                    enabled: tab.showcase.mayChangePrivacy
                    text: choice.entry.text
                    checked: choice.entry.isOn
                    onToggled: {
                        tab.showcase.setPrivacy(choice.index, checked)
                        checked = Qt.binding(() => choice.entry.isOn)
                    }
                }
            }
        }
        AppButton {
            x: 20
            width: parent.width - 40
            enabled: tab.showcase.mayChangePrivacy
            busy: tab.showcase.isSavingPrivacy
            icon.name: "save"
            text: Tr.t("gifts.showcase.save_privacy")
            onClicked: tab.showcase.savePrivacy()
        }
    }
}
