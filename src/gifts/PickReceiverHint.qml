import QtQuick
import Tavu.Gifts
import Tavu.Ui

// Stands above the people while the user is to choose the receiver of his gift.
Item {
    id: hint

    height: visible ? card.height + 12 : 0
    visible: Leaderboard.asksForReceiver

    GradientBox {
        id: card

        x: 8
        y: 8
        width: parent.width - 16
        height: Math.max(52, label.implicitHeight + 20)
        radius: 14
        colors: ["#4A1530", "#2A0E1E"]
        borderWidth: 1.2
        borderColor: GiftColors.large

        SoftShadow { anchors.fill: parent; radius: 14; blur: 12; drop: 2; color: "#59E91E63" }
        Image {
            id: box

            anchors.left: parent.left
            anchors.leftMargin: 12
            anchors.verticalCenter: parent.verticalCenter
            width: 28
            height: 28
            source: Assets.url("images/giftbox.svg")
            sourceSize.width: 96
            mipmap: true
        }
        AppText {
            id: label

            anchors.left: box.right
            anchors.leftMargin: 10
            anchors.right: close.left
            anchors.verticalCenter: parent.verticalCenter
            text: Tr.t("gifts.leaderboard.cta_pick_receiver")
            font.weight: Font.DemiBold
            color: "#FFFFFF"
        }
        IconButton {
            id: close

            anchors.right: parent.right
            anchors.rightMargin: 6
            anchors.verticalCenter: parent.verticalCenter
            icon.name: "close"
            iconSize: 20
            text: Tr.t("common.close")
            color: "#FFFFFF"
            onClicked: Leaderboard.hidePickReceiverHint()
        }
    }
}
