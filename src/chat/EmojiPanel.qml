import QtQuick
import Tavu.Chat
import Tavu.Ui

// The panel below the message field, with emoji and the user's own stickers.
FocusScope {
    id: panel

    enum Tab { Emoji, Stickers }

    property int tab: EmojiPanel.Emoji

    signal chosen(emoji: string)

    Rectangle { anchors.fill: parent; color: Theme.isDarkTheme ? "#2D2D2D" : "#EEEEEE" }
    Row {
        id: tabs

        width: parent.width

        Repeater {
            model: [Tr.t("chat.emoji_tab.emoji"), Tr.t("chat.emoji_tab.stickers")]

            Pressable {
                id: button

                required property int index
                required property string modelData
                readonly property bool isSelected: panel.tab === index
                readonly property color blue: Theme.primaryColor

                width: tabs.width / 2
                text: modelData
                shrink: 1
                radius: 0
                ringGap: -2
                onClicked: panel.tab = index

                contentItem: AppText {
                    topPadding: 10
                    bottomPadding: 10
                    text: button.text
                    font.pixelSize: 13
                    font.weight: button.isSelected ? Font.Bold : Font.Normal
                    color: button.isSelected ? button.blue : Theme.isDarkTheme ? "#99FFFFFF" : "#616161"
                    horizontalAlignment: Text.AlignHCenter
                }
                background: Rectangle {
                    color: Theme.tint(button.blue, button.hovered ? 0.08 : 0)

                    Rectangle {
                        anchors.bottom: parent.bottom
                        width: parent.width
                        height: 2
                        visible: button.isSelected
                        color: button.blue
                    }
                }
            }
        }
    }
    Loader {
        anchors.top: tabs.bottom
        anchors.bottom: parent.bottom
        width: parent.width
        sourceComponent: panel.tab === EmojiPanel.Emoji ? emoji : stickers
    }
    Component {
        id: emoji

        EmojiPicker { onChosen: emoji => panel.chosen(emoji) }
    }
    Component {
        id: stickers

        StickerGrid {}
    }
}
