import QtQuick
import Tavu.Ui

// One answer with its letter. It is laid out in the direction of the quiz's language, not of the program's.
Pressable {
    id: tile

    required property string letter
    required property string answer
    required property bool isRightToLeft
    property bool isSelected: false
    property color accent: ({A: "#2196F3", B: "#9C27B0", C: "#FF9800", D: "#009688"})[letter] ?? "#9E9E9E"
    readonly property color ink: Theme.blend(accent, "#FFFFFF", 0.35)

    implicitHeight: Math.max(44, words.height + 16)
    text: letter + ": " + answer
    radius: 12
    ringGap: -2
    opacity: enabled || isSelected ? 1 : 0.5
    scale: down ? 0.99 : isSelected ? 1.02 : 1
    LayoutMirroring.enabled: isRightToLeft
    LayoutMirroring.childrenInherit: true
    Accessible.role: Accessible.RadioButton
    Accessible.checked: isSelected

    background: Rectangle {
        radius: tile.radius
        color: Theme.tint(tile.accent, tile.isSelected ? 0.4 : tile.enabled && tile.hovered ? 0.2 : 0.12)
        border.width: tile.isSelected ? 2 : 1
        border.color: tile.isSelected ? tile.ink : Theme.tint(tile.accent, 0.5)
        Behavior on color { ColorAnimation { duration: 200 } }
    }

    Rectangle {
        id: badge

        anchors.left: parent.left
        anchors.leftMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        width: 28
        height: 28
        radius: 14
        color: Theme.tint(tile.accent, tile.isSelected ? 1 : 0.35)

        AppText {
            anchors.centerIn: parent
            text: tile.letter
            look: Theme.titleSmall
            color: "#FFFFFF"
        }
    }
    AppText {
        id: words

        anchors.left: badge.right
        anchors.right: mark.left
        anchors.margins: 10
        anchors.verticalCenter: parent.verticalCenter
        text: tile.answer
        color: "#FFFFFF"
        font.weight: tile.isSelected ? Font.Bold : Font.Normal
    }
    AppIcon {
        id: mark

        anchors.right: parent.right
        anchors.rightMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        width: visible ? 20 : 0
        visible: tile.isSelected
        icon: "check-circle"
        size: 20
        color: tile.ink
    }
}
