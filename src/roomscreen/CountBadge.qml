import QtQuick
import Tavu.Ui

// A number on a button, such as that of unread messages. Hidden when it is 0.
Rectangle {
    id: badge

    required property int count

    width: Math.max(height, number.implicitWidth + 10)
    height: 18
    radius: 9
    visible: count > 0
    color: Theme.dangerColor

    AppText {
        id: number

        anchors.centerIn: parent
        text: badge.count > 99 ? "99+" : badge.count
        font.pixelSize: 12
        font.weight: Font.Bold
        color: "#FFFFFF"
    }
}
