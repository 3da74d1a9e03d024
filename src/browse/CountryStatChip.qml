import QtQuick
import Tavu.Browse
import Tavu.Ui

// A number on a country's card: how many rooms it has, or, with a green dot, how many people are online there.
Rectangle {
    id: chip

    required property int count
    required property string label
    required property color accent
    property bool hasDot: false
    readonly property bool isQuiet: hasDot && count === 0

    implicitWidth: row.width + 20
    implicitHeight: 28
    radius: 14
    color: Theme.isDarkTheme ? "#0FFFFFFF" : "#F1F5F9"

    Row {
        id: row

        anchors.centerIn: parent
        spacing: 5

        RoomsPicture {
            anchors.verticalCenter: parent.verticalCenter
            visible: !chip.hasDot
            color: chip.accent
        }
        Rectangle {
            anchors.verticalCenter: parent.verticalCenter
            visible: chip.hasDot
            width: 7
            height: 7
            radius: 4
            color: chip.isQuiet ? Theme.tint("#9E9E9E", 0.55) : "#43A047"
        }
        AppText {
            anchors.verticalCenter: parent.verticalCenter
            text: chip.count
            look: Theme.titleSmall
            font.pixelSize: 13
            font.weight: Font.Black
            color: chip.isQuiet ? Theme.tint("#9E9E9E", 0.75) : chip.accent
        }
        AppText {
            anchors.verticalCenter: parent.verticalCenter
            text: chip.label
            look: Theme.labelSmall
            font.weight: Font.DemiBold
        }
    }
}
