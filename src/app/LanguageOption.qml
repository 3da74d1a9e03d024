import QtQuick
import Tavu.App
import Tavu.Ui

// One language of the group. Tab goes only to the chosen one, and the arrow keys go from one to the next.
Pressable {
    id: option

    required property string code
    required property string name
    required property string smallName
    required property string country // whose flag stands for it
    readonly property bool selected: FirstRun.selectedLanguage === code

    width: parent ? parent.width : 0
    height: 72
    padding: 16
    radius: 16
    shrink: 0.99
    text: name
    focusPolicy: selected || FirstRun.selectedLanguage === "" ? Qt.StrongFocus : Qt.ClickFocus
    Accessible.role: Accessible.RadioButton
    Accessible.checked: selected
    onClicked: FirstRun.selectLanguage(code)

    background: Rectangle {
        radius: option.radius
        color: option.selected ? Theme.blend(Theme.themeForegroundColor, Theme.primaryColor, 0.12)
                               : Theme.themeForegroundColor
        border.width: option.selected ? 2 : 1
        border.color: option.selected ? Theme.primaryColor
                                      : option.hovered ? Theme.secondaryGrey : Theme.themedBorderColor
        Behavior on color { ColorAnimation { duration: 220 } }
        Behavior on border.color { ColorAnimation { duration: 220 } }
    }

    contentItem: Item {
        CountryFlag {
            id: picture

            anchors.verticalCenter: parent.verticalCenter
            width: 36
            height: 24
            code: option.country
        }
        Column {
            anchors.left: picture.right
            anchors.leftMargin: 16
            anchors.verticalCenter: parent.verticalCenter

            AppText {
                text: option.name
                look: Theme.titleLarge
            }
            AppText {
                text: option.smallName
                look: Theme.bodySmall
            }
        }
        Rectangle {
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            width: 24
            height: 24
            radius: 12
            color: option.selected ? Theme.primaryColor : "transparent"
            border.width: option.selected ? 0 : 2
            border.color: Theme.secondaryGrey
            Behavior on color { ColorAnimation { duration: 220 } }

            AppIcon {
                anchors.centerIn: parent
                icon: "check"
                size: 18
                color: Theme.themeAccentColor
                opacity: option.selected ? 1 : 0
                Behavior on opacity { NumberAnimation { duration: 220 } }
            }
        }
    }
}
