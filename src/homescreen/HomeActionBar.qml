import QtQuick
import Tavu.Browse
import Tavu.HomeScreen
import Tavu.Ui

// The round buttons at the bottom of the home screen. They keep their places in every language.
Item {
    id: bar

    readonly property bool hasLeaderboard: Doors.isOpen("gift_leaderboard")
    readonly property bool hasShowcase: Doors.isOpen("gift_showcase")

    implicitHeight: 88

    Rectangle {
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 10
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(parent.width - 28, bar.hasLeaderboard || bar.hasShowcase ? 520 : 112)
        height: 56
        radius: 18
        border.color: Theme.isDarkTheme ? "#1AFFFFFF" : Theme.tint(Theme.primaryColor, 0.1)
        gradient: Gradient {
            GradientStop { position: 0; color: Theme.isDarkTheme ? "#F21A2230" : "#FAFFFFFF" }
            GradientStop { position: 1; color: Theme.isDarkTheme ? "#F7121820" : "#FAF8FAFD" }
        }

        SoftShadow {
            anchors.fill: parent
            radius: 18
            color: Theme.tint(Theme.primaryColor, Theme.isDarkTheme ? 0.22 : 0.12)
            blur: 18
            drop: 4
        }
        HomeActionButton {
            x: parent.width * 0.75 - width / 2 + 18 // a little away from the search button in the middle
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 3 // for the dots below Arabic letters
            visible: bar.hasLeaderboard
            color: "#F57C00"
            icon.name: "leaderboard"
            text: Tr.t("rooms.bottom.leaderboard")
            onClicked: Openers.open("gift_leaderboard")
        }
        HomeActionButton {
            x: parent.width * 0.25 - width / 2 - 18
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 3 // for the dots below Arabic letters
            visible: bar.hasShowcase
            color: "#E91E63"
            icon.name: "redeem"
            text: Tr.t("rooms.bottom.gift_showcase")
            onClicked: Openers.open("gift_showcase")
        }
    }
    HomeActionButton {
        anchors.horizontalCenter: parent.horizontalCenter
        size: 52
        color: Theme.primaryColor
        icon.name: "search"
        text: Tr.t("rooms.bottom.search")
        onClicked: RoomListTabs.search.applyRoomSearchQuery()
    }
}
