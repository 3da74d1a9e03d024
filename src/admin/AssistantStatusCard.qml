import QtQuick
import Tavu.Admin
import Tavu.Ui

// The assistant's name and picture, whether it is in the room, and how long its points will last.
Rectangle {
    id: card

    required property AssistantSettings tab
    readonly property var voice: tab.voice
    readonly property color accent: !tab.isActive ? "#9E9E9E" : voice.isFemale ? "#E91E63" : "#673AB7"

    implicitHeight: column.height + 32
    radius: Theme.radius
    color: tab.isActive ? Theme.blend(Theme.themeForegroundColor, accent, 0.06) : Theme.themeForegroundColor
    border.color: tab.isActive ? Theme.tint(accent, 0.25) : Theme.tint(Theme.themedBorderColor, Theme.isDarkTheme ? 0.5 : 1)

    Column {
        id: column

        x: 16
        y: 16
        width: parent.width - 32
        spacing: 14

        Item {
            width: parent.width
            height: 52

            VoiceAvatar {
                id: face

                anchors.left: parent.left
                size: 52
                accent: card.accent
                label: card.tab.savedName
                pictureUrl: card.voice.picture
            }
            Column {
                anchors.left: face.right
                anchors.leftMargin: 12
                anchors.right: parent.right
                anchors.verticalCenter: parent.verticalCenter
                spacing: 2

                AppText {
                    width: parent.width
                    text: card.tab.savedName
                    font.pixelSize: 17
                    font.weight: Font.Bold
                    maximumLineCount: 1
                }
                AppText {
                    width: parent.width
                    text: card.voice.line
                    font.pixelSize: 13
                    color: Theme.adaptiveGreyTextColor
                    maximumLineCount: 1
                }
            }
        }
        AppButton {
            width: parent.width
            kind: card.tab.isActive ? AppButton.Outlined : AppButton.Filled
            danger: card.tab.isActive
            enabled: !card.tab.isBusy && (card.tab.isActive || card.tab.hasPoints)
            icon.name: card.tab.isActive ? "stop" : "play-arrow"
            text: Tr.t(card.tab.isActive ? "admin.tavu_ai.stop" : "admin.tavu_ai.start")
            onClicked: card.tab.toggleRoomAssistant(!card.tab.isActive)
        }
        Item {
            readonly property color ink: card.tab.hasPoints ? Theme.adaptiveGreyTextColor : Theme.dangerTextColor

            width: parent.width
            height: runtime.height

            AppIcon {
                id: clock

                anchors.left: parent.left
                anchors.verticalCenter: parent.verticalCenter
                icon: "schedule"
                size: 15
                color: parent.ink
            }
            AppText {
                id: runtime

                anchors.left: clock.right
                anchors.leftMargin: 6
                anchors.right: parent.right
                text: card.tab.runtimeText
                font.pixelSize: 12
                color: parent.ink
            }
        }
    }
}
