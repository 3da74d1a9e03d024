import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.Ui

// The frame of rows that nobody says to somebody: a box with a stripe. A press copies the text.
Pressable {
    id: box

    required property string message // what is copied
    required property color accent
    required property roomTheme look
    readonly property color ground: Theme.isDarkTheme ? "#2D2D2D" : look.isDark ? "#B3000000" : "#B3FFFFFF"
    property color fill: ground

    x: 8
    width: parent ? parent.width - 16 : implicitWidth
    topPadding: 8
    bottomPadding: 8
    horizontalPadding: 15
    radius: 8
    shrink: 0.995
    onClicked: MessageActions.copyText(message)

    background: Rectangle {
        radius: 8
        color: Theme.blend(box.fill, box.accent, box.hovered ? 0.05 : 0)

        Rectangle {
            anchors.left: parent.left
            width: 3
            height: parent.height
            radius: 1.5
            color: box.accent
        }
    }
}
