import QtQuick
import Tavu.Chat
import Tavu.Ui

// Answers with the chosen door.
BottomSheet {
    id: sheet

    required property var tiles // each {door, icon, color, text}

    surfaceColor: Theme.isDarkTheme ? "#2D2D2D" : Theme.themeSchemeColor

    Row {
        id: row

        width: parent.width
        bottomPadding: 20

        Repeater {
            model: sheet.tiles

            Item {
                id: place

                required property int index
                required property var modelData

                width: row.width / sheet.tiles.length
                height: tile.height

                ChatMoreOptionTile {
                    id: tile

                    anchors.horizontalCenter: parent.horizontalCenter
                    focus: place.index === 0
                    icon.name: place.modelData.icon
                    accent: place.modelData.color
                    text: place.modelData.text
                    onClicked: sheet.answered(place.modelData.door)
                }
            }
        }
    }
}
