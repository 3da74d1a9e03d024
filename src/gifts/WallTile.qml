import QtQuick
import Tavu.Gifts
import Tavu.Ui

// A gift on the wall, and how often the owner received or gave it.
Rectangle {
    id: tile

    required property var gift // {thumbnail, count, value, isLarge}
    readonly property color accent: gift.isLarge ? GiftColors.large : GiftColors.small

    implicitHeight: gift.value === "" ? 92 : 112
    radius: 16
    color: Theme.blend(Theme.themeForegroundColor, accent, gift.isLarge ? 0.1 : 0)
    border.width: gift.isLarge ? 1.4 : 1
    border.color: Theme.tint(accent, gift.isLarge ? 0.72 : 0.35)

    SoftShadow { anchors.fill: parent; radius: tile.radius; blur: 10; drop: 3; color: Theme.tint(tile.accent, tile.gift.isLarge ? 0.18 : 0.06) }
    Item {
        id: picture

        anchors.horizontalCenter: parent.horizontalCenter
        y: 14
        width: 62
        height: 62

        AppIcon {
            anchors.centerIn: parent
            visible: thumbnail.status !== Picture.Ready
            icon: "card-giftcard"
            size: 32
            color: Theme.distinct(tile.accent)
        }
        Picture { id: thumbnail; anchors.fill: parent; address: tile.gift.thumbnail; radius: 11 }
        Rectangle {
            anchors.horizontalCenter: parent.right
            anchors.verticalCenter: parent.top
            width: Math.max(20, count.implicitWidth + 12)
            height: 20
            radius: 10
            color: tile.accent

            AppText { id: count; anchors.centerIn: parent; text: tile.gift.count; font.pixelSize: 11; font.weight: Font.Bold; color: "#FFFFFF" }
        }
        Rectangle {
            anchors.horizontalCenter: parent.left
            anchors.verticalCenter: parent.top
            visible: tile.gift.isLarge
            width: 18
            height: 18
            radius: 9
            color: "#FFB300"

            AppIcon { anchors.centerIn: parent; icon: "auto-awesome"; size: 11; color: "#FFFFFF" }
        }
    }
    AppText {
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.top: picture.bottom
        anchors.topMargin: 6
        visible: text !== ""
        text: tile.gift.value
        look: Theme.labelSmall
        font.weight: Font.DemiBold
    }
}
