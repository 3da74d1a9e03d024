import QtQuick
import Tavu.Ui

// One of a few options side by side, of which one is chosen.
Pressable {
    id: chip

    required property color accent
    property bool selected: false

    padding: 8
    verticalPadding: 10
    radius: 12
    Accessible.role: Accessible.RadioButton
    Accessible.checked: selected

    contentItem: Column {
        spacing: 4

        AppIcon {
            anchors.horizontalCenter: parent.horizontalCenter
            icon: chip.icon.name
            size: 22
            color: chip.selected ? chip.accent : "#9E9E9E"
        }
        AppText {
            width: parent.width
            text: chip.text
            font.pixelSize: 11
            font.weight: chip.selected ? Font.Bold : Font.Normal
            color: chip.selected ? chip.accent : Theme.adaptiveGreyTextColor
            horizontalAlignment: Text.AlignHCenter
            maximumLineCount: 2
        }
    }
    background: Rectangle {
        radius: 12
        color: chip.selected ? Theme.tint(chip.accent, 0.15) : Theme.tint("#9E9E9E", chip.hovered ? 0.16 : 0.08)
        border.width: chip.selected ? 1.5 : 0
        border.color: chip.accent
    }
}
