import QtQuick
import Tavu.Gifts
import Tavu.Ui

// A preview of the chosen gift, and the button that sends it.
Rectangle {
    id: card

    readonly property giftCatalogItem gift: GiftPicker.selected
    readonly property color sizeColor: gift.isLarge ? GiftColors.large : GiftColors.small

    implicitHeight: 94
    radius: 16
    color: Theme.blend("#1A1A22", sizeColor, 0.22)
    border.color: Theme.tint(sizeColor, 0.6)
    Behavior on color { ColorAnimation { duration: 240; easing.type: Easing.OutCubic } }

    Rectangle {
        id: frame

        anchors.left: parent.left
        anchors.leftMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        width: 78
        height: 78
        radius: 12
        color: "#14FFFFFF"

        GiftMediaView {
            anchors.centerIn: parent
            size: 68
            address: card.gift.preview
            still: card.gift.thumbnail
            iconColor: card.sizeColor
        }
    }
    Column {
        anchors.left: frame.right
        anchors.leftMargin: 14
        anchors.verticalCenter: parent.verticalCenter
        spacing: 8

        Rectangle {
            anchors.left: parent.left // in line with the price below
            width: size.implicitWidth + 16
            height: 20
            radius: 10
            color: card.sizeColor

            AppText {
                id: size

                anchors.centerIn: parent
                text: Tr.t(card.gift.isLarge ? "gifts.picker.size_large" : "gifts.picker.size_small")
                font.pixelSize: 10
                font.weight: Font.Bold
                color: "#FFFFFF"
            }
        }
        GiftPrice { anchors.left: parent.left; amount: card.gift.priceText; size: 15 }
    }
    GiftSendButton {
        anchors.right: parent.right
        anchors.rightMargin: 16
        anchors.verticalCenter: parent.verticalCenter
        sizeColor: card.sizeColor
    }
}
