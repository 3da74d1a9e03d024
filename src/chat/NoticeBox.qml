import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.Ui

// A box with a coloured stripe, for rows that no member has written. A click copies the text.
Pressable {
    id: box

    required property chatMessage message
    required property roomTheme look
    property bool isAside: false // the box is only as wide as its text
    readonly property noticeColors colors: NoticeLook.colors(message.systemMessageType, look, Theme.isDarkTheme)

    x: Math.round(((parent?.width ?? 0) - width) / 2)
    width: Math.min((parent?.width ?? 0) - 16, isAside ? Math.ceil(implicitWidth) : Infinity)
    verticalPadding: isAside ? 1 : 8
    horizontalPadding: 15
    radius: 8
    shrink: 0.995
    onClicked: MessageActions.copyText(message.text)

    background: Rectangle {
        radius: 8
        color: Theme.blend(box.colors.fill, box.colors.accent, box.hovered ? 0.05 : 0)

        Rectangle {
            anchors.left: parent.left
            width: 3
            height: parent.height
            radius: 1.5
            color: box.colors.accent
        }
    }
}
