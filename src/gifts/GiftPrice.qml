import QtQuick
import Tavu.Gifts
import Tavu.Ui

// An amount of coins.
Row {
    id: price

    required property string amount
    property real size: 13
    property color color: GiftColors.gold

    spacing: 4

    AppText {
        id: number

        text: price.amount
        font.pixelSize: price.size
        font.weight: Font.Bold
        color: price.color
        maximumLineCount: 1
    }
    Image {
        y: (number.height - height) / 2 - 0.5
        width: price.size + 1
        height: width
        source: Assets.url("images/coin.svg")
        sourceSize.width: 64
        mipmap: true
    }
}
