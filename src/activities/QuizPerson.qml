import QtQuick
import Tavu.Ui

// One player and his points.
Item {
    id: row

    property string mark // his medal or his rank
    property string icon
    property color color: "#B3FFFFFF"
    required property string name
    required property string points
    property bool isTinted: false

    implicitHeight: isTinted ? 44 : 28

    Rectangle {
        anchors.fill: parent
        visible: row.isTinted
        radius: 12
        color: Theme.tint(row.color, 0.15)
        border.color: Theme.tint(row.color, 0.5)
    }
    AppText {
        id: place

        anchors.left: parent.left
        anchors.leftMargin: row.isTinted ? 12 : 0
        anchors.verticalCenter: parent.verticalCenter
        width: 28
        text: row.mark
        look: row.isTinted ? Theme.titleLarge : Theme.bodyMedium
        color: row.color
        maximumLineCount: 1

        AppIcon {
            anchors.left: parent.left
            anchors.verticalCenter: parent.verticalCenter
            visible: row.icon !== ""
            icon: row.icon
            size: 20
            color: row.color
        }
    }
    AppText {
        anchors.left: place.right
        anchors.leftMargin: 6
        anchors.right: score.left
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        text: row.name
        color: row.isTinted ? "#FFFFFF" : "#DEFFFFFF"
        font.weight: row.isTinted ? Font.Bold : Font.Normal
        maximumLineCount: 1
    }
    AppText {
        id: score

        anchors.right: parent.right
        anchors.rightMargin: row.isTinted ? 12 : 0
        anchors.verticalCenter: parent.verticalCenter
        text: row.points
        look: Theme.titleSmall
        color: row.color
    }
}
