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
}
