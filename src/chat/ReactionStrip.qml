import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.Ui

// The reactions to a message. A click on an emoji tells who gave it.
Flow {
    id: strip

    required property chatMessage message
    required property real maximumWidth
    required property bool atRight

    width: Math.min(maximumWidth, chips.count * 60) // a chip has at most 60
    spacing: 4
    layoutDirection: atRight ? Qt.RightToLeft : Qt.LeftToRight

    Repeater {
        id: chips

        model: strip.message.reactions

        Pressable {
            id: chip

            required property messageReaction modelData

            horizontalPadding: 8
            verticalPadding: 3
            radius: 12
            Accessible.name: modelData.emoji
            onClicked: who.active = !who.active

            contentItem: Row {
                spacing: 4

                AppText { text: chip.modelData.emoji; font.pixelSize: 15 }
                AppText {
                    anchors.verticalCenter: parent.verticalCenter
                    visible: chip.modelData.count > 1
                    text: chip.modelData.count
                    font.pixelSize: 12
                    font.weight: Font.Bold
                    color: "#757575"
                }
            }
            background: Rectangle {
                radius: 12
                color: Theme.isDarkTheme ? "#3D3D3D" : "#FFFFFF"
                border.width: 0.5
                border.color: Theme.isDarkTheme ? "#616161" : "#E0E0E0"
            }

            Loader {
                id: who

                active: false
                sourceComponent: ReactorsPopup {
                    emoji: chip.modelData.emoji
                    names: Chat.feed.reactorNames(strip.message, emoji)
                    onClosed: who.active = false
                }
            }
        }
    }
}
