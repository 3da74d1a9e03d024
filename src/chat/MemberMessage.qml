import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.Services
import Tavu.Ui

// A member's message: the coloured bar of his role, his picture, and a bubble that points to it.
Item {
    id: row

    required property chatMessage message
    required property participantView sender
    required property roomTheme look
    property bool selected: false // its menu is open
    readonly property bool isPlaying: body.isPlaying

    readonly property bool atRight: message.isLocal ? UserSettings.ownAtRight : UserSettings.othersAtRight
    readonly property bool isRegistered: sender.isRegistered
    readonly property color roleColor: Theme.roleColor(message.senderRole)
    readonly property real memberSize: Math.max(44, Math.min(UserSettings.fontSize * 1.28, 52))
    readonly property real avatarSize: isRegistered ? memberSize : Math.max(30, Math.min(memberSize * 0.62, 36))
    // The space that bar and picture take beside the bubble. A guest's picture has no ring, so the bubble is nearer.
    readonly property real beside: 10 + avatarSize + (isRegistered ? 5 : -3)
    readonly property real bubbleLimit: Math.floor(Math.max(96, Math.min(width * 0.82 - 8 - beside, 420)))

    implicitHeight: Math.ceil(Math.max(avatarSize, column.height)) + 8
    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true
    Pointer.onMenuAsked: at => MessageActions.openMessageMenuAt(row.message, row, at)

    Rectangle {
        anchors.fill: parent
        radius: 12
        color: row.selected ? "#1A2196F3" : "#002196F3"
        Behavior on color { ColorAnimation { duration: 200 } }
    }
    Rectangle {
        x: row.atRight ? row.width - 13 : 8
        y: 4
        width: 5
        height: row.avatarSize
        radius: 2.5
        color: row.roleColor
    }
    FramedAvatar {
        x: row.atRight ? row.width - 18 - width : 18
        y: 4
        source: row.sender.avatarUrl || "a1" // a picture that comes with the program
        name: row.message.senderLabel
        accountType: row.sender.accountType
        size: row.avatarSize
        ringWidth: 2
        radius: row.isRegistered ? size / 2 : 8
    }
    Column {
        id: column

        x: row.atRight ? row.width - 8 - row.beside - width : 8 + row.beside
        y: 4
        spacing: 4

        CalloutBubble {
            anchors.right: row.atRight ? parent.right : undefined
            tailOnRight: row.atRight
            tailTop: Math.max(10, Math.min(row.avatarSize / 2 - 7, 28))
            fill: Theme.blend(Theme.isDarkTheme ? "#2A2A2A" : "#FFFFFF", "#009688", row.message.mentionsMe ? 0.06 : 0)
            border.width: row.selected ? 2 : row.message.mentionsMe ? 1.5 : row.message.isPrivate ? 1 : 0
            border.color: row.selected ? "#2196F3"
                                       : row.message.mentionsMe ? "#73009688" : Theme.tint(row.look.privateBubbleColor, 0.45)
            onClicked: MessageActions.openMessageMenu(row.message, row)
            onPressAndHold: {
                if (row.message.isSticker)
                    Chat.stickers.offerToSave(row.message.imageUrl)
                else
                    MessageActions.openMessageMenu(row.message, row)
            }

            contentItem: MessageBody {
                id: body

                message: row.message
                maximumWidth: row.bubbleLimit - 32
                atRight: row.atRight
                // Agreed: in the dark theme the colour of his role replaces the one that the sender has chosen.
                textColor: Theme.isDarkTheme || !row.message.textColor.valid ? Theme.distinct(row.roleColor)
                                                                             : row.message.textColor
            }

            Loader {
                x: row.atRight ? parent.width - 14 : -2
                y: -4
                active: row.selected
                sourceComponent: Rectangle {
                    implicitWidth: 18
                    implicitHeight: 18
                    radius: 9
                    color: "#2196F3"

                    AppIcon { anchors.centerIn: parent; icon: "check"; size: 12; color: "#FFFFFF" }
                }
            }
        }
        Loader {
            anchors.left: row.atRight ? undefined : parent.left
            anchors.right: row.atRight ? parent.right : undefined
            anchors.margins: 8 // the same as the bubble's padding
            active: row.message.reactions.length > 0
            visible: active
            sourceComponent: ReactionStrip { message: row.message; maximumWidth: row.bubbleLimit; atRight: row.atRight }
        }
    }
}
