import QtQuick
import Tavu.Gifts
import Tavu.Ui

// One gift of the picker.
Pressable {
    id: cell

    required property giftCatalogItem gift
    readonly property bool isSelected: GiftPicker.selectedId === gift.id
    readonly property bool isOnItsWay: [...GiftPicker.onTheirWay].includes(gift.id)
    readonly property color sizeColor: gift.isLarge ? GiftColors.large : GiftColors.small

    padding: 8
    radius: 12
    ringGap: -2
    enabled: !isOnItsWay
    text: GiftPicker.nameOf(gift)
    Accessible.description: gift.priceText
    Accessible.checked: isSelected
    onClicked: GiftPicker.selectedId = gift.id

    contentItem: Item {
        Picture {
            id: picture

            width: parent.width
            height: price.y - 6
            address: cell.gift.thumbnail
            cover: false
            retries: 2
            largest: 256
            opacity: status === Picture.Ready && !cell.isOnItsWay ? 1 : 0
            Behavior on opacity { NumberAnimation { duration: 160 } }
        }
        Shimmer {
            anchors.fill: picture
            visible: picture.status === Picture.Loading
            radius: 12
            color: "#33FFFFFF"
        }
        AppIcon {
            anchors.centerIn: picture
            visible: picture.status === Picture.Failed || picture.status === Picture.Empty
            icon: "card-giftcard"
            size: 36
            color: Theme.tint(cell.sizeColor, 0.7)
        }
        BusyIndicator {
            anchors.centerIn: picture
            width: 28
            height: 28
            visible: cell.isOnItsWay
            color: GiftColors.gold
        }
        Rectangle {
            anchors.right: parent.right
            width: 9
            height: 9
            radius: 4.5
            color: cell.sizeColor
            border.color: "#CCFFFFFF"
        }
        GiftPrice {
            id: price

            anchors.horizontalCenter: parent.horizontalCenter
            anchors.bottom: parent.bottom
            amount: cell.gift.priceText
        }
    }
    background: Rectangle {
        radius: cell.radius
        color: cell.hovered ? "#1FFFFFFF" : "#12FFFFFF"
        border.width: cell.isSelected ? 2 : 1
        border.color: cell.isSelected ? GiftColors.gold : "#1FFFFFFF"

        SoftShadow {
            anchors.fill: parent
            visible: cell.isSelected
            radius: cell.radius
            blur: 12
            drop: 0
            color: Theme.tint(GiftColors.gold, 0.4)
        }
    }
}
