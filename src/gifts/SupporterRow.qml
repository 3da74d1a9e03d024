import QtQuick
import Tavu.Gifts
import Tavu.Ui

// One of the owner's supporters, coloured by his rank.
RankedCard {
    id: row

    required property var supporter // {name, gifts, credits}

    implicitHeight: 60

    Rectangle {
        id: mark

        anchors.left: parent.left
        anchors.leftMargin: 14
        anchors.verticalCenter: parent.verticalCenter
        width: 32
        height: 32
        radius: 16
        color: Theme.tint(row.tierColor, 0.2)

        AppText { anchors.centerIn: parent; text: row.rank; font.weight: Font.Bold; color: Theme.distinct(row.tierColor) }
    }
    Column {
        anchors.left: mark.right
        anchors.leftMargin: 12
        anchors.right: credits.left
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter

        AppText { width: parent.width; text: row.supporter.name; font.weight: Font.DemiBold; maximumLineCount: 1 }
        AppText { width: parent.width; text: row.supporter.gifts; look: Theme.bodySmall }
    }
    AppText {
        id: credits

        anchors.right: parent.right
        anchors.rightMargin: 14
        anchors.verticalCenter: parent.verticalCenter
        text: row.supporter.credits
        font.pixelSize: 13
        font.weight: Font.Bold
        color: Theme.distinct("#EC4899")
    }
}
