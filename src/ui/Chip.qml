import QtQuick
import Tavu.Ui

// A few words with an icon: on a tint of their colour, or as they are.
Rectangle {
    id: chip

    property string text
    property string icon
    property color accent: Theme.adaptiveGreyTextColor
    property bool isTinted: true
    property bool isCode: false // a code, which people compare or copy letter by letter
    readonly property color ink: {
        if (!isTinted)
            return accent
        return Theme.isDarkTheme ? Theme.distinct(Theme.blend(accent, "#FFFFFF", 0.4)) : Theme.blend(accent, "#000000", 0.2)
    }

    readonly property real gap: icon !== "" && text !== "" ? 4 : 0

    implicitWidth: mark.width + gap + Math.ceil(label.implicitWidth) + (isTinted ? 12 : 0)
    implicitHeight: 20
    radius: isCode ? 4 : 8
    color: isTinted ? Theme.tint(accent, Theme.isDarkTheme ? 0.2 : 0.1) : "transparent"
    border.width: isCode ? 1 : 0
    border.color: Theme.tint(accent, 0.3)

    AppIcon {
        id: mark

        anchors.left: parent.left
        anchors.leftMargin: chip.isTinted ? 6 : 0
        anchors.verticalCenter: parent.verticalCenter
        width: icon === "" ? 0 : size
        icon: chip.icon
        size: chip.isTinted ? 11 : 13
        color: chip.ink
    }
    AppText {
        id: label

        anchors.left: mark.right
        anchors.leftMargin: chip.gap
        anchors.right: parent.right
        anchors.rightMargin: chip.isTinted ? 6 : 0
        anchors.verticalCenter: parent.verticalCenter
        text: chip.text
        font.family: chip.isCode ? "monospace" : Theme.fontFamily
        font.pixelSize: chip.isCode ? 10 : 12
        font.weight: chip.isTinted ? Font.DemiBold : Font.Normal
        color: chip.ink
        maximumLineCount: 1
    }
}
