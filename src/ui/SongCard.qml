import QtQuick
import Tavu.Ui

// A song of a list: its title, how long and large it is, and behind that what can be done with it.
Rectangle {
    id: view

    required property cardContent card
    property int titleLines: 1
    property bool isMarked: false // stands out from the others
    readonly property color edgeColor: Theme.tint(Theme.themedBorderColor, Theme.isDarkTheme ? 0.5 : 1)
    property alias lead: tile.data // before the title, on a tint
    default property alias ends: ends.data

    implicitHeight: Math.max(64, texts.height + 24)
    radius: Theme.radius
    color: Theme.themeForegroundColor
    border.color: isMarked ? "#7E57C2" : edgeColor

    SoftShadow { anchors.fill: parent; visible: view.isMarked; radius: view.radius; blur: 14; drop: 3; color: "#407E57C2" }
    Rectangle {
        id: tile

        anchors.left: parent.left
        anchors.leftMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        width: 40
        height: 40
        radius: 10
        color: Theme.tint("#673AB7", Theme.isDarkTheme ? 0.25 : 0.1)
    }
    Column {
        id: texts

        anchors.left: tile.right
        anchors.leftMargin: 12
        anchors.right: ends.left
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        spacing: 4

        AppText {
            width: parent.width
            text: view.card.name
            look: Theme.titleSmall
            maximumLineCount: view.titleLines
        }
        Row {
            width: parent.width
            spacing: 12

            Repeater {
                model: view.card.facts

                Chip {
                    required property var modelData

                    icon: modelData.icon
                    text: modelData.text
                    isTinted: false
                }
            }
        }
    }
    Row {
        id: ends

        anchors.right: parent.right
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
    }
}
