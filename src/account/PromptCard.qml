import QtQuick
import Tavu.Ui

// A card in a prompt: a picture or icon where the line begins, and a text beside it.
GradientBox {
    id: card

    required property color color
    required property string text
    property bool topAligned: false
    default property alias mark: place.data

    implicitWidth: 320
    implicitHeight: Math.max(place.height, label.implicitHeight) + 24
    radius: 14
    direction: Tr.rightToLeft ? GradientBox.CounterDiagonal : GradientBox.Diagonal
    colors: [Theme.tint(color, Theme.isDarkTheme ? 0.16 : 0.10), Theme.tint(color, Theme.isDarkTheme ? 0.06 : 0.03)]
    borderWidth: 1
    borderColor: Theme.tint(color, 0.22)

    Item {
        id: place

        anchors.left: parent.left
        anchors.leftMargin: 12
        y: card.topAligned ? 12 : (parent.height - height) / 2
        width: childrenRect.width
        height: childrenRect.height
    }
    AppText {
        id: label

        anchors.left: place.right
        anchors.leftMargin: 12
        anchors.right: parent.right
        anchors.rightMargin: 12
        y: Math.max(12, card.topAligned && lineCount > 1 ? 12 : (parent.height - height) / 2)
        text: card.text
        font.pixelSize: 13
        font.weight: Font.Medium
        lineHeight: Math.round(font.pixelSize * 1.45)
    }
}
