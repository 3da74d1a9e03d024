import QtQuick
import Tavu.Ui

// One of a few short choices. The chosen one is coloured.
Pressable {
    id: chip

    required property color accent
    property bool selected: false
    readonly property color ink: Theme.isDarkTheme ? Theme.blend(accent, "#FFFFFF", 0.4) : Theme.blend(accent, "#000000", 0.35)

    implicitHeight: 42
    horizontalPadding: 14
    Accessible.role: Accessible.RadioButton
    Accessible.checked: selected

    contentItem: AppText {
        text: chip.text
        font.pixelSize: 13
        font.weight: Font.Bold
        color: chip.selected ? chip.ink : Theme.secondaryTextColor
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
        maximumLineCount: 1
        Behavior on color { ColorAnimation { duration: 180 } }
    }
    background: Rectangle {
        radius: chip.radius
        color: chip.selected ? Theme.tint(chip.accent, 0.2) : Theme.tint(Theme.themeTextColor, chip.hovered ? 0.11 : 0.07)
        border.width: chip.selected ? 1.8 : 1
        border.color: chip.selected ? chip.accent : Theme.tint(Theme.themeTextColor, 0.13)
        Behavior on color { ColorAnimation { duration: 180 } }
    }
}
