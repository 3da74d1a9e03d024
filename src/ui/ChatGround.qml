import QtQuick
import Tavu.Ui

// The ground behind messages: the picture of the room's look, or a plain one in the dark theme.
Rectangle {
    required property string picture
    required property bool isDark // the picture is dark

    color: Theme.isDarkTheme ? "#1E1E1E" : isDark ? "#263238" : "#ECEFF1"

    Picture {
        anchors.fill: parent
        asset: Theme.isDarkTheme ? "" : "background/" + parent.picture
    }
}
