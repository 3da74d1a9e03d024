import QtQuick
import Tavu.Rooms
import Tavu.Ui

Rectangle {
    id: screen

    // Called when there is no page to go back to.
    function back() {
        ExitQuestion.ask()
    }

    color: Theme.themePageBackgroundColor

    HomeHeader {
        id: header

        width: parent.width
    }
    RoomListTabsView {
        anchors.fill: parent
        anchors.topMargin: header.height
        covered: actions.height
    }
    HomeActionBar {
        id: actions

        anchors.bottom: parent.bottom
        width: parent.width
    }
}
