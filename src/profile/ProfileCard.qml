import QtQuick
import Tavu.Ui

// A card in the profile's editor. A card with a title forms a section.
Rectangle {
    id: card

    property string title
    property color accent
    default property alias body: column.data

    implicitHeight: column.height
    radius: 16
    color: Theme.isDarkTheme ? "#1F2633" : "#FFFFFF"
    border.color: Theme.isDarkTheme ? "#1AFFFFFF" : "#E0E4EA"

    SoftShadow { anchors.fill: parent; radius: 16; blur: 12; drop: 3; color: Theme.tint(card.accent, 0.1) }
    Column {
        id: column

        x: 16
        width: parent.width - 32
        topPadding: 16
        bottomPadding: 16
        spacing: 14

        Item {
            width: parent.width
            height: heading.height
            visible: card.title !== ""

            Rectangle {
                id: bar

                anchors.left: parent.left
                anchors.verticalCenter: parent.verticalCenter
                width: 4
                height: 18
                radius: 2
                color: card.accent
            }
            AppText {
                id: heading

                anchors.left: bar.right
                anchors.leftMargin: 10
                anchors.right: parent.right
                text: card.title
                look: Theme.titleMedium
            }
        }
    }
}
