import QtQuick
import QtQuick.Layouts
import Tavu.Ui

// One of several choices, of which one is chosen. It shows its text, or an icon with the text as its tip.
Pressable {
    id: tile

    required property bool isChosen
    property string hint
    property string country // its flag stands before the text

    Layout.fillWidth: true
    Layout.fillHeight: true
    Layout.preferredWidth: 1 // the same for all, so that they share the row equally
    implicitHeight: Math.max(44, implicitContentHeight + 16)
    padding: 8
    radius: 10
    Accessible.role: Accessible.RadioButton
    Accessible.checked: isChosen

    contentItem: Item {
        implicitHeight: texts.height

        AppIcon {
            anchors.centerIn: parent
            visible: tile.icon.name !== ""
            icon: tile.icon.name
            color: tile.isChosen ? Theme.primaryColor : Theme.adaptiveGreyTextColor
        }
        Column {
            id: texts

            anchors.verticalCenter: parent.verticalCenter
            width: parent.width
            visible: tile.icon.name === ""

            Row {
                anchors.horizontalCenter: parent.horizontalCenter
                spacing: 6

                CountryFlag {
                    id: flag

                    anchors.verticalCenter: parent.verticalCenter
                    visible: tile.country !== ""
                    width: 21
                    height: 14
                    code: tile.country
                }
                AppText {
                    width: Math.min(implicitWidth, texts.width - (flag.visible ? flag.width + parent.spacing : 0))
                    text: tile.text
                    font.weight: tile.isChosen ? Font.Bold : Font.Normal
                    color: tile.isChosen ? Theme.primaryColor : Theme.themeTextColor
                    horizontalAlignment: Text.AlignHCenter
                }
            }
            AppText {
                width: parent.width
                visible: text !== ""
                text: tile.hint
                look: Theme.labelSmall
                color: Theme.adaptiveGreyTextColor
                horizontalAlignment: Text.AlignHCenter
            }
        }
    }
    background: Rectangle {
        radius: 10
        color: tile.isChosen ? Theme.tint(Theme.primaryColor, 0.1)
                             : Theme.blend(Theme.mutedSurfaceColor, Theme.themeTextColor, tile.hovered ? 0.05 : 0)
        border.width: tile.isChosen ? 1.5 : 1
        border.color: tile.isChosen ? Theme.primaryColor : Theme.themedBorderColor
    }

    AppToolTip { control: tile; text: tile.icon.name === "" ? "" : tile.text }
}
