import QtQuick
import Tavu.Chat
import Tavu.Ui

// Its result is {door, held}: the chosen tile, and whether it was pressed long.
BottomSheet {
    id: sheet

    surfaceColor: Theme.isDarkTheme ? "#2D2D2D" : Theme.themeSchemeColor

    Row {
        id: row

        width: parent.width
        bottomPadding: 20

        Repeater {
            model: MoreOptions.tiles.length

            Item {
                id: place

                required property int index
                // Changes with the state of the tile while the sheet is open.
                readonly property var option: MoreOptions.tiles[index] ?? {}

                width: row.width / MoreOptions.tiles.length
                height: tile.height

                ChatMoreOptionTile {
                    id: tile

                    anchors.horizontalCenter: parent.horizontalCenter
                    focus: place.index === 0
                    icon.name: place.option.icon ?? ""
                    accent: place.option.color ?? "transparent"
                    text: place.option.text ?? ""
                    active: place.option.active ?? false
                    muted: place.option.muted ?? false
                    enabled: place.option.isReady ?? true
                    opacity: enabled ? 1 : 0.45
                    onClicked: sheet.answered({door: place.option.door, held: false})
                    // For an active tile, such as the running camera, a long press can mean something else than a click.
                    onPressAndHold: sheet.answered({door: place.option.door, held: active && place.option.canBeHeld})
                }
            }
        }
    }
}
