import QtQuick
import Tavu.Browse

// The three lists side by side, in the order of the tabs: the first is at the right in every language. A list that is
// out of sight has no rows.
Item {
    id: pager

    readonly property list<SegmentPage> pages: [
        RoomListTabs.premiumPage, RoomListTabs.countriesPage, RoomListTabs.favoritesPage
    ]
    readonly property int current: RoomListTabs.segment
    property real place: 0 // which list is in sight; between two whole numbers the user sees parts of two

    function showCurrent() {
        settle.to = current
        settle.restart()
    }

    clip: true
    onCurrentChanged: showCurrent()
    Component.onCompleted: place = current

    Repeater {
        model: 3

        Loader {
            id: loader

            required property int index
            readonly property real away: pager.place - index

            x: away * pager.width
            width: pager.width
            height: pager.height
            active: Math.abs(away) < 1
            sourceComponent: SegmentPageView { page: pager.pages[loader.index] }
        }
    }
    NumberAnimation {
        id: settle

        target: pager
        property: "place"
        duration: 280
        easing.type: Easing.BezierSpline
        easing.bezierCurve: [0.215, 0.61, 0.355, 1, 1, 1]
    }
    DragHandler {
        property real start

        target: null
        enabled: RoomListTabs.canSwipeSegments
        yAxis.enabled: false
        onActiveTranslationChanged: {
            if (active)
                pager.place = Math.max(0, Math.min(2, start + activeTranslation.x / pager.width))
        }
        onActiveChanged: {
            if (active) {
                settle.stop()
                start = pager.place
                return
            }
            const way = pager.place - pager.current
            if (Math.abs(way) > 0.2)
                RoomListTabs.selectRoomListSegment(pager.current + Math.sign(way))
            pager.showCurrent()
        }
    }
}
