import QtQuick
import Tavu.Ui

// Somebody who watches the user's camera, or wants to.
Item {
    id: person

    required property string name
    required property bool isGone
    property string hint
    default property alias actions: row.data

    width: parent ? parent.width : 0
    height: 56
    enabled: !isGone
    opacity: isGone ? 0.4 : 1

    Rectangle {
        id: letter

        anchors.left: parent.left
        anchors.verticalCenter: parent.verticalCenter
        width: 40
        height: 40
        radius: 20
        color: "#1976D2"

        AppText {
            anchors.centerIn: parent
            text: Avatars.nameInitial(person.name)
            color: "#FFFFFF"
            font.pixelSize: 16
            font.weight: Font.Bold
        }
    }
    Column {
        anchors.left: letter.right
        anchors.leftMargin: 12
        anchors.right: row.left
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter

        AppText {
            width: parent.width
            text: person.name
            look: Theme.bodyLarge
            maximumLineCount: 1
        }
        AppText {
            width: parent.width
            text: person.hint
            look: Theme.bodySmall
            maximumLineCount: 1
        }
    }
    Row {
        id: row

        anchors.right: parent.right
        anchors.verticalCenter: parent.verticalCenter
    }
}
