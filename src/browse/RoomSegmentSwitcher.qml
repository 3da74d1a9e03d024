import QtQuick
import Tavu.Browse
import Tavu.Ui

// The tabs above the lists. Agreed: in every language the premium rooms are at the right, all rooms in the middle, and
// the favourites at the left.
Item {
    id: switcher

    readonly property int current: RoomListTabs.segment
    readonly property roomListStats stats: RoomListTabs.stats
    readonly property var tabs: [
        {label: "premium", color: "#F59E0B", rooms: stats.premiumRooms, online: stats.premiumOnline},
        {label: "all", color: Theme.primaryColor, rooms: stats.totalRooms, online: stats.totalOnline},
        {label: "favorites", color: "#EAB308", rooms: stats.favoriteRooms, online: stats.favoriteOnline}
    ]
    readonly property real tabWidth: width / 3
    property real place: current // the highlight's position; 1 is the second tab

    Behavior on place {
        NumberAnimation {
            duration: 280
            easing.type: Easing.BezierSpline
            easing.bezierCurve: [0.215, 0.61, 0.355, 1, 1, 1]
        }
    }

    implicitHeight: 68

    Rectangle {
        anchors.fill: parent
        radius: 16
        color: Theme.isDarkTheme ? "#0DFFFFFF" : "#0A0F172A"
    }
    SegmentHighlight {
        x: switcher.width - (switcher.place + 1) * switcher.tabWidth
        width: switcher.tabWidth
        height: parent.height
        color: switcher.tabs[switcher.current].color
    }
    Repeater {
        model: 3

        SegmentTab {
            required property int index
            readonly property var tab: switcher.tabs[index]

            x: switcher.width - (index + 1) * switcher.tabWidth
            width: switcher.tabWidth
            height: switcher.height
            text: Tr.t("rooms.segment." + tab.label)
            rooms: RoomListTabs.formatCompactCount(tab.rooms)
            online: RoomListTabs.formatCompactCount(tab.online)
            color: tab.color
            selected: index === switcher.current
            onClicked: RoomListTabs.selectRoomListSegment(index)
        }
    }
}
