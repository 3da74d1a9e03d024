import QtQuick
import Tavu.Ui

// A short coloured line with an icon, on one of the quiz's cards.
Item {
    id: line

    property string icon
    property alias text: label.text
    property color color: "#FFFFFF"
    property alias look: label.look
    property bool isTinted: false
    property bool isCentered: true
    property alias maximumLineCount: label.maximumLineCount

    implicitHeight: Math.max(isTinted ? 32 : 20, label.implicitHeight + (isTinted ? 12 : 0))

    Rectangle {
        anchors.fill: parent
        visible: line.isTinted
        radius: 10
        color: Theme.tint(line.color, 0.16)
        border.color: Theme.tint(line.color, 0.5)
    }
    Row {
        id: row

        anchors.verticalCenter: parent.verticalCenter
        anchors.left: line.isCentered ? undefined : parent.left
        anchors.horizontalCenter: line.isCentered ? parent.horizontalCenter : undefined
        spacing: 6

        AppIcon {
            anchors.verticalCenter: parent.verticalCenter
            visible: line.icon !== ""
            icon: line.icon
            size: 18
            color: line.color
        }
        AppText {
            id: label

            readonly property real most: line.width - (line.icon === "" ? 0 : 24) - (line.isTinted ? 20 : 0)

            anchors.verticalCenter: parent.verticalCenter
            width: line.isCentered ? Math.min(Math.ceil(implicitWidth), most) : most
            look: Theme.labelLarge
            color: line.color
            maximumLineCount: 2
            horizontalAlignment: line.isCentered ? Text.AlignHCenter : Text.AlignLeft
        }
    }
}
