import QtQuick
import Tavu.Gifts
import Tavu.Ui

// One row in the logs of the user's coins: a gift, pending earnings, or something that he redeemed.
Rectangle {
    id: row

    required property var entry // a LedgerLine
    readonly property color frame: entry.isGift ? Theme.tint(entry.accent, entry.isLarge ? 0.55 : 0.38) : Theme.themedBorderColor

    implicitHeight: Math.max(70, words.height + 20)
    radius: 12
    border.color: frame
    color: Theme.blend(Theme.themeForegroundColor, entry.accent, entry.isGift ? Theme.isDarkTheme ? 0.12 : 0.05 : 0)

    Rectangle {
        id: picture

        anchors.left: parent.left
        anchors.leftMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        width: 46
        height: 46
        radius: 11
        color: Theme.isDarkTheme ? "#0DFFFFFF" : "#D9FFFFFF"
        border.color: row.frame

        AppIcon {
            anchors.centerIn: parent
            visible: thumbnail.status !== Picture.Ready
            icon: row.entry.icon
            size: 22
            color: Theme.distinct(row.entry.accent)
        }
        Picture { id: thumbnail; anchors.fill: parent; anchors.margins: 3; address: row.entry.thumbnail; cover: true; radius: 9 }
        Rectangle {
            anchors.horizontalCenter: parent.right
            anchors.verticalCenter: parent.top
            visible: row.entry.isGift
            width: 18
            height: 18
            radius: 9
            color: row.entry.isReceived ? "#22C55E" : "#F97316"

            AppIcon { anchors.centerIn: parent; icon: row.entry.isReceived ? "call-received" : "call-made"; size: 12; color: "#FFFFFF" }
        }
    }
    Column {
        id: words

        anchors.left: picture.right
        anchors.leftMargin: 14
        anchors.right: amount.left
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        spacing: 2

        AppText {
            width: parent.width
            text: row.entry.title
            font.pixelSize: 13
            font.weight: Font.DemiBold
            maximumLineCount: 2
        }
        AppText { width: parent.width; visible: text !== ""; text: row.entry.details; look: Theme.labelSmall; maximumLineCount: 2 }
        Row {
            anchors.left: parent.left // below the title in Arabic, too
            spacing: 8

            Chip {
                visible: row.entry.isGift
                text: Tr.t(row.entry.isLarge ? "gifts.picker.size_large" : "gifts.picker.size_small")
                accent: row.entry.isLarge ? GiftColors.large : GiftColors.small
            }
            Chip { visible: row.entry.date !== ""; isTinted: false; icon: "calendar-today"; text: row.entry.date }
            Chip { visible: row.entry.time !== ""; isTinted: false; icon: "schedule"; text: row.entry.time }
        }
        AppText {
            width: parent.width
            visible: text !== ""
            text: row.entry.notice
            look: Theme.labelSmall
            font.weight: Font.Bold
            color: Theme.distinct("#F59E0B")
        }
    }
    Column {
        id: amount

        anchors.right: parent.right
        anchors.rightMargin: 14
        anchors.verticalCenter: parent.verticalCenter

        // The mark at its start keeps the amount's sign on the left in Arabic, too.
        AppText { anchors.right: parent.right; text: "\u200E" + row.entry.amount; font.weight: Font.Bold; color: Theme.distinct(row.entry.amountColor) }
        AppText { anchors.right: parent.right; visible: text !== ""; text: row.entry.unit; look: Theme.labelSmall }
    }
}
