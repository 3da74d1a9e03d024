import QtQuick
import Tavu.Ui

// What messages stand on: the picture of the room's look, or the dark theme's plain ground.
Rectangle {
    required property string picture
    required property bool isDark // that picture

    color: Theme.isDarkTheme ? "#1E1E1E" : isDark ? "#263238" : "#ECEFF1"

    Picture {
        anchors.fill: parent
        asset: Theme.isDarkTheme ? "" : "background/" + parent.picture
    }
}
