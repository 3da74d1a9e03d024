import QtQuick
import Tavu.Browse
import Tavu.Ui

// One of the three lists of rooms. When something else has to be shown in its place, that fades in.
Item {
    id: view

    required property SegmentPage page
    readonly property bool isCountries: page === RoomListTabs.countriesPage
    readonly property string country: isCountries ? RoomListTabs.selectedCountry : ""
    readonly property string what: page.body + country

    onWhatChanged: entrance.restart()

    Column {
        id: top

        width: parent.width

        LoadErrorBanner {
            x: RoomsGrid.side(parent.width)
            width: parent.width - 2 * x
            visible: view.page.hasErrorBanner
        }
        ChosenCountryBar {
            width: parent.width
            visible: view.country !== ""
            code: view.country
        }
    }
    Loader {
        id: body

        y: top.height
        width: parent.width
        height: parent.height - y
        transform: Translate { id: shift }
        sourceComponent: {
            switch (view.page.body) {
            case SegmentPage.Rooms:
                return rooms
            case SegmentPage.CountryPicker:
                return picker
            case SegmentPage.NoFavorites:
                return noFavorites
            case SegmentPage.NoRoomsForCountry:
                return noRoomsForCountry
            default:
                return message
            }
        }
    }
    ParallelAnimation {
        id: entrance

        NumberAnimation {
            target: body
            property: "opacity"
            from: 0
            to: 1
            duration: 300
            easing.type: Easing.OutCubic
        }
        NumberAnimation {
            target: shift
            property: "y"
            from: body.height * 0.025
            to: 0
            duration: 300
            easing.type: Easing.OutCubic
        }
    }

    Component {
        id: rooms

        Item {
            RoomListView {
                id: list

                property bool isInPlace: false

                anchors.fill: parent
                isIncomplete: RoomListTabs.isIncomplete
                rooms: view.page.rows
                Component.onCompleted: {
                    showOffset(RoomListTabs.scrollOffset)
                    isInPlace = true
                }
                onOffsetChanged: {
                    if (isInPlace)
                        RoomListTabs.scrollOffset = offset
                }

                Connections {
                    target: RoomListTabs
                    function onMovedToTop() { list.showOffset(0) }
                }
            }
            PullToRefresh {
                flickable: list
                onRefresh: RoomListTabs.forceRefreshRoomList()
            }
        }
    }
    Component {
        id: picker

        Item {
            CountryGrid {
                id: grid

                anchors.fill: parent
            }
            PullToRefresh {
                flickable: grid
                onRefresh: RoomListTabs.forceRefreshRoomList()
            }
        }
    }
    Component {
        id: noFavorites

        EmptyFavoritesView {}
    }
    Component {
        id: noRoomsForCountry

        Column {
            spacing: 16
            topPadding: Math.max(24, (body.height - 100) / 2)

            CountryFlag {
                anchors.horizontalCenter: parent.horizontalCenter
                width: 67
                height: 48
                code: view.country
            }
            AppText {
                width: parent.width
                text: Tr.t("rooms.no_rooms_for_country")
                look: Theme.bodyLarge
                color: Theme.adaptiveGreyTextColor
                horizontalAlignment: Text.AlignHCenter
            }
        }
    }
    Component {
        id: message

        StatePanel {
            readonly property bool failed: view.page.body === SegmentPage.LoadError
            readonly property bool isIncomplete: view.page.body === SegmentPage.Incomplete
            readonly property roomListError error: RoomListTabs.loadError

            loading: view.page.body === SegmentPage.Loading
            icon: failed ? error.icon : "meeting-room"
            color: failed ? Theme.dangerColor : Theme.secondaryGrey
            title: {
                if (loading)
                    return ""
                return Tr.t(failed ? error.titleKey : isIncomplete ? "rooms.incomplete" : "rooms.no_rooms_available")
            }
            text: {
                if (failed)
                    return Tr.t(error.hintKey)
                if (loading && RoomListTabs.isPausing)
                    return Tr.t("rooms.rate_limited_hint")
                return loading && RoomListTabs.isSlow ? Tr.t("rooms.slow_hint") : ""
            }
            hasAction: true
            actionText: isIncomplete ? Tr.t("rooms.load_rest") : !failed ? Tr.t("rooms.refresh")
                                     : Tr.t(error.isRateLimited ? "rooms.retry_after_wait" : "rooms.retry")
            onAction: isIncomplete ? RoomListTabs.loadOtherRooms() : RoomListTabs.retryLoad()
        }
    }
}
