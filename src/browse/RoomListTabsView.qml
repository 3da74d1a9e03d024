import QtQuick
import Tavu.Browse
import Tavu.Ui

// The three lists of rooms with the tabs above them, or the search in their place.
Item {
    id: view

    Component.onCompleted: RoomListTabs.startRoomsListPage()

    RoomSegmentSwitcher {
        id: switcher

        x: RoomsGrid.side(view.width)
        width: view.width - 2 * x
        visible: pager.visible
    }
    SegmentPager {
        id: pager

        anchors.fill: parent
        anchors.topMargin: switcher.height + 4
        visible: !RoomListTabs.search.isOpen
    }
    Loader {
        anchors.fill: parent
        active: RoomListTabs.search.isOpen
        sourceComponent: RoomSearchView {}
    }
}
