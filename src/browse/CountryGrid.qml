import QtQuick
import QtQuick.Templates as T
import Tavu.Browse
import Tavu.Ui

// The picker: wide cards below each other, or three small tiles side by side where the window is narrow.
GridView {
    id: grid

    readonly property bool isWide: Window.width >= 600
    property real covered: 0

    clip: true
    topMargin: 8
    bottomMargin: 12 + covered
    cellWidth: isWide ? width : width / 3
    cellHeight: isWide ? 70 : (cellWidth - 10) / 0.88 + 10
    boundsBehavior: Flickable.DragOverBounds
    model: RoomListTabs.countries
    T.ScrollBar.vertical: AppScrollBar {}

    delegate: Item {
        id: place

        required property int index
        required property string code
        required property int roomCount
        required property int onlineCount
        readonly property bool isLate: !grid.atYBeginning

        function choose() {
            if (code === "")
                RoomListTabs.chooseAllCountries()
            else
                RoomListTabs.chooseCountry(code)
        }

        width: grid.cellWidth
        height: grid.cellHeight

        Component {
            id: card

            StaggeredEntry {
                x: RoomsColumn.side(place.width)
                index: place.index
                isLate: place.isLate

                CountryCard {
                    width: place.width - 2 * RoomsColumn.side(place.width)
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
                x: 5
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
        Loader { sourceComponent: grid.isWide ? card : tile }
    }
}
