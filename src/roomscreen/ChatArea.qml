import QtQuick
import QtQuick.Templates as T
import Tavu.Chat
import Tavu.Room
import Tavu.Ui

// What is said in the room, the latest at the bottom.
ListView {
    id: list

    model: Chat.feed
    topMargin: 12
    bottomMargin: 12
    spacing: 8
    clip: true
    T.ScrollBar.vertical: AppScrollBar {}
    verticalLayoutDirection: ListView.BottomToTop

    delegate: AppText {
        required property chatMessage message

        x: 16
        width: list.width - 32
        text: message.text
        color: Theme.secondaryTextColor
        horizontalAlignment: Text.AlignHCenter
    }
}
