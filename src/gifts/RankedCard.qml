import QtQuick
import Tavu.Gifts
import Tavu.Ui

// The card of a supporter. Its colour follows from his rank, or from the tier that the service gave him.
Rectangle {
    required property int rank
    property int tier: GiftColors.tierOf(rank)
    property bool isHighlighted: true
    readonly property color tierColor: GiftColors.tiers[tier - 1]
    readonly property color ground: Theme.isDarkTheme ? "#1A1622" : "#FFFFFF"

    radius: 14
    color: isHighlighted ? ground : Theme.blend(ground, Theme.isDarkTheme ? "#121018" : "#ECEFF1", 0.12)
    border.width: isHighlighted ? 1 : 0
    border.color: Theme.tint(tierColor, 0.35)
}
