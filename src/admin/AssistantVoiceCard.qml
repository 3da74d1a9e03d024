import QtQuick
import Tavu.Ui

// One of the voices that the assistant can have.
Pressable {
    id: card

    required property var voice // one of AssistantSettings.voices
    required property bool selected
    readonly property color accent: voice.isFemale ? "#E91E63" : "#2196F3"
    readonly property color ink: Theme.distinct(accent)

    implicitHeight: column.height + 20
    ringGap: -2
    text: voice.line
    Accessible.role: Accessible.RadioButton
    Accessible.checked: selected

    background: Rectangle {
        radius: card.radius
        color: Theme.tint(card.selected ? card.accent : Theme.themeTextColor, card.selected ? 0.08 : card.hovered ? 0.03 : 0)
        border.width: card.selected ? 2 : 1
        border.color: card.selected ? card.accent : Theme.tint(Theme.themedBorderColor, Theme.isDarkTheme ? 0.5 : 1)
    }

    Rectangle {
        anchors.left: parent.left
        anchors.top: parent.top
        anchors.margins: 6
        width: number.implicitWidth + 10
        height: 18
        radius: 6
        color: Theme.tint(card.accent, 0.12)

        AppText {
            id: number

            anchors.centerIn: parent
            text: "#" + card.voice.number
            font.pixelSize: 10
            font.weight: Font.Bold
            color: card.ink
            wrapMode: Text.NoWrap
        }
    }
    Column {
        id: column

        y: 10
        width: parent.width
        spacing: 2

        VoiceAvatar {
            anchors.horizontalCenter: parent.horizontalCenter
            size: 48
            accent: card.accent
            label: card.voice.gender
            pictureUrl: card.voice.picture
            icon: card.voice.isFemale ? "woman" : "man"

            Rectangle {
                anchors.right: parent.right
                anchors.bottom: parent.bottom
                width: 18
                height: 18
                radius: 9
                visible: card.selected
                color: card.accent
                border.width: 2
                border.color: "#FFFFFF"

                AppIcon { anchors.centerIn: parent; icon: "check"; size: 12; color: "#FFFFFF" }
            }
        }
        Item { width: 1; height: 2 }
        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            spacing: 2

            AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: card.voice.isFemale ? "female" : "male"; size: 13; color: card.ink }
            AppText {
                text: card.voice.gender
                font.pixelSize: 12
                font.weight: card.selected ? Font.Bold : Font.Normal
                wrapMode: Text.NoWrap
            }
        }
        AppText {
            x: 4
            width: parent.width - 8
            text: card.voice.dialect
            font.pixelSize: 11
            color: Theme.adaptiveGreyTextColor
            horizontalAlignment: Text.AlignHCenter
            maximumLineCount: 1
        }
    }
}
