import QtQuick
import Tavu.Ui

// A section of a form, with a title.
Column {
    id: section

    property string icon
    property string title

    width: parent?.width ?? 0
    spacing: 12

    Item {
        width: parent.width
        height: label.height

        AppIcon {
            id: mark

            anchors.verticalCenter: parent.verticalCenter
            anchors.left: parent.left
            icon: section.icon
            size: 20
            color: Theme.primaryColor
        }
        AppText {
            id: label

            anchors.left: mark.right
            anchors.leftMargin: 8
            anchors.right: parent.right
            text: section.title
            look: Theme.titleMedium
        }
    }
}
