import QtQuick
import Tavu.Browse
import Tavu.Ui

// The rooms list: its three pages with their switcher, or the search in their place.
Item {
    id: view

    property real covered: 0 // the height of what floats over the lower end

    Component.onCompleted: RoomListTabs.startRoomsListPage()

    RoomSegmentSwitcher {
        id: switcher

        x: RoomsColumn.side(view.width)
        width: view.width - 2 * x
        visible: pager.visible
    }
    SegmentPager {
        id: pager

        anchors.fill: parent
        anchors.topMargin: switcher.height + 4
        visible: !RoomListTabs.search.isOpen
        covered: view.covered
    }
    Loader {
        anchors.fill: parent
        active: RoomListTabs.search.isOpen
        sourceComponent: RoomSearchView { covered: view.covered }
    }
}
