import QtQuick
import Tavu.Ui

// The number of people in a country's rooms, in the corner of its tile.
GradientBox {
    id: badge

    required property int count

    implicitWidth: row.width + 16
    implicitHeight: 20
    colors: ["#2E7D32", "#1B5E20"]
    radius: 10

    Row {
        id: row

        anchors.centerIn: parent
        spacing: 5

        Rectangle {
            anchors.verticalCenter: parent.verticalCenter
            width: 7
            height: 7
            radius: 4
            color: "#69F0AE"
        }
        AppText {
            text: badge.count
            look: Theme.labelSmall
            font.weight: Font.Black
            color: "#FFFFFF"
        }
    }
}
