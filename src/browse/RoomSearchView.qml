import QtQuick
import Tavu.Browse
import Tavu.Ui

// The search for rooms. It stands in place of the lists while the user searches.
Item {
    id: view

    readonly property RoomSearch search: RoomListTabs.search
    readonly property real side: RoomsGrid.side(width)

    Column {
        id: top

        x: view.side
        width: parent.width - 2 * view.side
        topPadding: 8
        spacing: 8

        RoomSearchBar { width: parent.width }
        Rectangle {
            width: parent.width
            height: reason.height + 20
            visible: view.search.errorKey !== ""
            radius: 12
            color: Theme.isDarkTheme ? "#3A2E1A" : "#FFF8E1"

            AppIcon {
                id: warning

                anchors.left: parent.left
                anchors.leftMargin: 12
                anchors.verticalCenter: parent.verticalCenter
                icon: "warning-amber"
                size: 18
                color: "#FFA000"
            }
            AppText {
                id: reason

                anchors.left: warning.right
                anchors.right: parent.right
                anchors.margins: 10
                anchors.verticalCenter: parent.verticalCenter
                text: view.search.errorKey === "" ? "" : Tr.t(view.search.errorKey)
                font.pixelSize: 13
            }
        }
    }
    RoomListView {
        anchors.fill: parent
        anchors.topMargin: top.height
        visible: view.search.body === RoomSearch.Results
        isIncomplete: view.search.isIncomplete
        rooms: view.search.results
    }
    StatePanel {
        readonly property bool isIncomplete: view.search.body === RoomSearch.Incomplete

        anchors.fill: parent
        anchors.topMargin: top.height
        visible: view.search.body !== RoomSearch.Results
        loading: view.search.body === RoomSearch.Searching
        icon: view.search.body === RoomSearch.NoResults ? "search-off" : "search"
        text: {
            switch (view.search.body) {
            case RoomSearch.Prompt:
                return Tr.t("rooms.search_prompt")
            case RoomSearch.Incomplete:
                return Tr.t("rooms.incomplete")
            case RoomSearch.NoResults:
                return Tr.t("rooms.no_results_for", {query: view.search.query})
            case RoomSearch.Failed:
                return view.search.errorKey === "" ? Tr.t("rooms.connection_failed") : ""
            default:
                return ""
            }
        }
        hasAction: isIncomplete || view.search.body === RoomSearch.Failed
        actionText: Tr.t(isIncomplete ? "rooms.load_rest" : "rooms.retry")
        onAction: isIncomplete ? RoomListTabs.loadOtherRooms() : view.search.searchRooms(view.search.query)
    }
}
