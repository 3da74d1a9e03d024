import QtQuick
import Tavu.Ui

// A folder, or a file with a preview of its picture.
Pressable {
    id: row

    required property string name
    required property string path
    required property bool isFolder
    required property url picture

    implicitHeight: 56
    horizontalPadding: 8
    shrink: 1
    ringGap: -2
    text: name

    contentItem: Item {
        Rectangle {
            id: mark

            anchors.left: parent.left
            anchors.verticalCenter: parent.verticalCenter
            width: 44
            height: 44
            radius: 6
            color: row.isFolder ? "transparent" : Theme.mutedSurfaceColor

            AppIcon {
                anchors.centerIn: parent
                visible: preview.status !== Image.Ready
                icon: row.isFolder ? "folder" : row.picture != "" ? "image" : "audiotrack"
                size: row.isFolder ? 32 : 24
                color: row.isFolder ? Theme.primaryColor : Theme.secondaryGrey
            }
            Image {
                id: preview

                anchors.fill: parent
                asynchronous: true
                autoTransform: true
                fillMode: Image.PreserveAspectCrop
                source: row.picture
                sourceSize.width: 88
                sourceSize.height: 88
            }
        }
        AppText {
            anchors.left: mark.right
            anchors.leftMargin: 12
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            text: row.name
            look: Theme.bodyLarge
            wrapMode: Text.NoWrap // with wrapping, Qt cuts the text at its end and not in the middle
            elide: Text.ElideMiddle
        }
    }
    background: Rectangle {
        radius: Theme.radius
        color: Theme.tint(Theme.themeTextColor, row.down ? 0.12 : row.hovered ? 0.06 : 0)
    }
}
