import QtQuick
import Tavu.Gifts
import Tavu.Room
import Tavu.Services
import Tavu.Ui

// A gift's row in the chat: the gift, its sender and its receiver. The row of a large gift shines.
Item {
    id: row

    required property chatMessage message
    readonly property bool isLarge: message.systemMessageType === "gift_sent" // others are "gift_sent_small"
    readonly property bool isDark: Theme.isDarkTheme
    readonly property real fontSize: UserSettings.fontSize
    readonly property var look: {
        if (isLarge) {
            return isDark ? {fill: ["#4A2040", "#3D1F2E", "#2A141F"], frame: "#F48FB1", tint: "#FCE4EC", sender: "#FFF0F5",
                             ink: "#F8BBD0", shadow: "#3DE91E63", badge: ["#F06292", "#E91E63", "#C2185B"]}
                          : {fill: ["#FFF5F9", "#FFE4EF", "#FFC9DD"], frame: "#E91E63", tint: "#C2185B", sender: "#880E4F",
                             ink: "#AD1457", shadow: "#33E91E63", badge: ["#F06292", "#E91E63", "#C2185B"]}
        }
        return isDark ? {fill: ["#352560", "#2D1B4E", "#1E1238"], frame: "#A78BFA", tint: "#A78BFA", sender: "#EDE9FE",
                         ink: "#C4B5FD", shadow: "#337C3AED", badge: []}
                      : {fill: ["#F8F5FF", "#F0EBFF", "#E4DBFA"], frame: "#7C6BB8", tint: "#5B21B6", sender: "#4C1D95",
                         ink: "#6D28D9", shadow: "#247C3AED", badge: []}
    }

    implicitHeight: content.height + 28

    SoftShadow {
        anchors.fill: card
        radius: card.radius
        blur: row.isLarge ? 16 : 10
        drop: 4
        color: row.look.shadow
    }
    GradientBox {
        id: card

        x: 8
        width: parent.width - 16
        height: parent.height - 4
        radius: row.isLarge ? 20 : 16
        colors: row.look.fill
        borderColor: Theme.tint(row.look.frame, row.isLarge ? 0.82 : 0.45)
        borderWidth: row.isLarge ? 1.5 : 1
    }
    Column {
        id: content

        anchors.horizontalCenter: card.horizontalCenter
        y: 12
        width: card.width - 24
        spacing: 10

        GradientBox {
            anchors.horizontalCenter: parent.horizontalCenter
            width: badge.width + 24
            height: badge.height + 8
            visible: row.isLarge
            radius: height / 2
            colors: row.look.badge
            direction: GradientBox.Horizontal

            Row {
                id: badge

                anchors.centerIn: parent
                spacing: 5

                AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: "star"; size: 14; color: "#FFFFFF" }
                AppText {
                    text: Tr.t("gifts.room_sent_badge_luxury")
                    font.pixelSize: row.fontSize * 0.76
                    font.weight: Font.ExtraBold
                    color: "#FFFFFF"
                }
                AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: "auto-awesome"; size: 12; color: "#FFD700" }
            }
        }
        Rectangle {
            anchors.horizontalCenter: parent.horizontalCenter
            width: media.width + 6
            height: width
            radius: row.isLarge ? 14 : 12
            color: Theme.tint("#FFFFFF", row.isDark ? 0.08 : 0.72)
            border.width: row.isLarge ? 1.3 : 1
            border.color: Theme.tint(row.look.frame, row.isLarge ? 0.5 : 0.35)

            GiftMediaView {
                id: media

                anchors.centerIn: parent
                size: row.isLarge ? 72 : 96 // Agreed: the small gift has the larger picture
                address: row.message.data.address
                still: row.message.data.still
                iconColor: row.look.tint
            }
        }
        // Sender, gift and receiver stand from left to right in every language.
        Row {
            id: way

            readonly property real most: parent.width - mark.width - 2 * spacing // for both names

            // Each name may take half of the room, and what a shorter one leaves free. The item is only as wide as the
            // longest line, so that the arrow stands close to a name of two lines, too.
            component Name: Item {
                required property Item other
                property alias text: label.text
                property alias weight: label.font.weight
                property alias color: label.color
                readonly property real wanted: Math.ceil(label.implicitWidth)

                anchors.verticalCenter: parent.verticalCenter
                implicitWidth: Math.ceil(label.contentWidth)
                implicitHeight: label.height

                AppText {
                    id: label

                    anchors.centerIn: parent
                    width: Math.min(parent.wanted, Math.max(way.most / 2, way.most - parent.other.wanted))
                    font.pixelSize: row.fontSize * 1.02
                    horizontalAlignment: Text.AlignHCenter
                    maximumLineCount: 2
                }
            }

            anchors.horizontalCenter: parent.horizontalCenter
            spacing: 8
            LayoutMirroring.enabled: false
            LayoutMirroring.childrenInherit: true

            Name { id: sender; other: receiver; text: row.message.senderLabel; weight: Font.ExtraBold; color: row.look.sender }
            AppIcon {
                id: mark

                anchors.verticalCenter: parent.verticalCenter
                icon: "arrow-forward"
                size: row.fontSize * 1.1
                color: row.look.ink
            }
            Name { id: receiver; other: sender; text: row.message.text; weight: Font.Bold; color: row.look.ink }
        }
    }
}
