import QtQuick
import Tavu.Ui

// One of the room's songs. It is dragged by its handle, or moved there with the arrow keys.
Item {
    id: row

    required property cardContent card
    required property int number
    required property bool isDragged
    required property real way // that it has been dragged

    signal removed
    signal draggedBy(y: real)
    signal dropped
    signal moved(by: int)

    height: 72 // with the gap to the next
    z: isDragged ? 1 : 0

    Rectangle {
        id: surface

        y: row.way
        width: parent.width
        height: 64
        radius: Theme.radius
        color: Theme.themeForegroundColor
        border.color: row.isDragged ? Theme.primaryColor : Theme.tint(Theme.themedBorderColor, Theme.isDarkTheme ? 0.5 : 1)

        Rectangle {
            id: place

            anchors.left: parent.left
            anchors.leftMargin: 12
            anchors.verticalCenter: parent.verticalCenter
            width: 40
            height: 40
            radius: 10
            color: Theme.tint("#673AB7", Theme.isDarkTheme ? 0.25 : 0.1)

            AppText {
                anchors.centerIn: parent
                text: row.number
                look: Theme.titleMedium
                color: Theme.distinct("#673AB7")
            }
        }
        Column {
            anchors.left: place.right
            anchors.leftMargin: 12
            anchors.right: bin.left
            anchors.rightMargin: 8
            anchors.verticalCenter: parent.verticalCenter
            spacing: 4

            AppText { width: parent.width; text: row.card.name; look: Theme.titleSmall; maximumLineCount: 1 }
            Row {
                spacing: 12

                Repeater {
                    model: row.card.facts

                    Chip {
                        required property var modelData

                        icon: modelData.icon
                        text: modelData.text
                        isTinted: false
                    }
                }
            }
        }
        IconButton {
            id: bin

            anchors.right: handle.left
            anchors.verticalCenter: parent.verticalCenter
            icon.name: "delete"
            iconSize: 22
            text: Tr.t("admin.songs.delete")
            color: Theme.dangerTextColor
            onClicked: row.removed()
        }
        Pressable {
            id: handle

            anchors.right: parent.right
            anchors.rightMargin: 8
            anchors.verticalCenter: parent.verticalCenter
            width: 40
            height: 40
            shrink: 1
            ringGap: -2
            text: Tr.t("admin.songs.move")
            Keys.onUpPressed: row.moved(-1)
            Keys.onDownPressed: row.moved(1)

            AppIcon { anchors.centerIn: parent; icon: "drag-handle"; color: Theme.secondaryGrey }
            HoverHandler { cursorShape: mouse.active ? Qt.ClosedHandCursor : Qt.OpenHandCursor }
            DragHandler {
                id: mouse

                target: null
                xAxis.enabled: false
                dragThreshold: 2
                onActiveTranslationChanged: if (active) row.draggedBy(activeTranslation.y)
                onActiveChanged: if (!active) row.dropped()
            }
        }
    }
}
