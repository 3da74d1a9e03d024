import QtQuick
import QtQuick.Templates as T
import Tavu.Browse
import Tavu.Ui

// The countries to choose from: on wide cards, or in a narrow window on small tiles, three in a row.
GridView {
    id: grid

    readonly property bool isWide: Window.width >= 600

    clip: true
    topMargin: 8
    cellWidth: isWide ? Math.floor(width / RoomsGrid.columns(width)) : width / 3
    cellHeight: isWide ? 70 : (cellWidth - 10) / 0.88 + 10
    boundsBehavior: Flickable.DragOverBounds
    model: StillRows { source: RoomListTabs.countries; isHeld: aim.isHolding }
    T.ScrollBar.vertical: AppScrollBar {}

    delegate: Item {
        id: place

        required property int index
        required property string code
        required property int roomCount
        required property int onlineCount
        required property bool isGone // its last room has closed while the rows were held
        readonly property bool isLate: !grid.atYBeginning // it appears at once, as the user is scrolling to it

        function choose() {
            if (code === "")
                RoomListTabs.chooseAllCountries()
            else
                RoomListTabs.chooseCountry(code)
        }

        width: grid.cellWidth
        height: grid.cellHeight
        opacity: isGone ? 0.4 : 1

        Component {
            id: card

            StaggeredEntry {
                index: place.index
                isLate: place.isLate

                CountryCard {
                    width: RoomsGrid.cardWidth(grid.width)
                    height: place.height - 10
                    code: place.code
                    roomCount: place.roomCount
                    onlineCount: place.onlineCount
                    onClicked: place.choose()
                }
            }
        }
        Component {
            id: tile

            CountryTile {
                width: place.width - 10
                height: place.height - 10
                index: place.index
                isLate: place.isLate
                code: place.code
                roomCount: place.roomCount
                onlineCount: place.onlineCount
                onClicked: place.choose()
            }
        }
        Loader {
            anchors.left: parent.left
            anchors.leftMargin: grid.isWide ? RoomsGrid.inset(grid.width, place.index) : 5
            sourceComponent: grid.isWide ? card : tile
        }
    }

    ListAim { id: aim; parent: grid }
}
