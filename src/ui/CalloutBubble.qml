import QtQuick
import Tavu.Ui

// A box with a tip that points at whoever speaks. The tip is on the same side in every language.
Pressable {
    id: bubble

    required property bool tailOnRight
    required property real tailTop
    property color fill: Theme.themeForegroundColor
    property alias border: box.border

    leftPadding: tailOnRight ? 12 : 20
    rightPadding: tailOnRight ? 20 : 12
    topPadding: 8
    bottomPadding: 8
    radius: 14
    shrink: 0.99

    background: Item {
        SoftShadow {
            anchors.fill: box
            radius: 14
            blur: 8
            drop: 2
            color: Theme.isDarkTheme ? "#47000000" : "#1A000000"
        }
        Rectangle {
            x: bubble.tailOnRight ? parent.width - 14 : 4
            y: bubble.tailTop + 2
            width: 10
            height: 10
            rotation: 45
            radius: 2
            color: box.color
            border.width: box.border.width
            border.color: box.border.color
        }
        Rectangle {
            id: box

            anchors.fill: parent
            anchors.leftMargin: bubble.tailOnRight ? 0 : 8
            anchors.rightMargin: bubble.tailOnRight ? 8 : 0
            radius: 14
            color: Theme.blend(bubble.fill, Theme.themeTextColor, bubble.hovered ? 0.02 : 0)
            border.width: 0
        }
    }
}
