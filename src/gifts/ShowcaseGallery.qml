import QtQuick
import QtQuick.Templates as T
import Tavu.Gifts
import Tavu.Ui

// The gifts that somebody received, and below them those that he gave.
Flickable {
    id: gallery

    required property GiftShowcase showcase

    component Wall: Grid {
        id: wall

        required property var gifts

        width: parent.width
        columns: Math.max(3, Math.floor(width / 116))
        spacing: 10

        Repeater {
            model: wall.gifts

            WallTile {
                required property var modelData

                width: (wall.width - (wall.columns - 1) * wall.spacing) / wall.columns
                gift: modelData
            }
        }
    }

    contentHeight: column.height
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: AppScrollBar {}

    Column {
        id: column

        x: 20
        width: gallery.width - 40
        spacing: 10
        topPadding: 16

        AppText { width: parent.width; visible: !gallery.showcase.isReceivedHidden; text: Tr.t("gifts.showcase.received_wall"); look: Theme.titleMedium }
        Wall { visible: gifts.length > 0; gifts: gallery.showcase.receivedWall }
        StatePanel {
            width: parent.width
            visible: gallery.showcase.receivedWall.length === 0
            icon: gallery.showcase.isReceivedHidden ? "lock" : "card-giftcard"
            text: Tr.t(gallery.showcase.isReceivedHidden ? "gifts.showcase.received_private" : "gifts.showcase.empty_received")
        }
        AppText { width: parent.width; topPadding: 12; visible: sent.visible; text: Tr.t("gifts.showcase.sent_wall"); look: Theme.titleMedium }
        Wall { id: sent; visible: gifts.length > 0; gifts: gallery.showcase.sentWall }
    }
}
