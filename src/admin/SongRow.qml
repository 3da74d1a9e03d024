import QtQuick
import Tavu.Ui

// One of the room's songs. The user moves it by dragging its handle, or with the arrow keys.
Item {
    id: row

    required property cardContent card
    required property int number
    required property bool isDragged
    required property real way // how far it has been dragged

    signal removed
    signal draggedBy(y: real)
    signal dropped
    signal moved(by: int)

    height: 72 // including the gap to the next row
    z: isDragged ? 1 : 0

    SongCard {
        y: row.way
        width: parent.width
        height: 64
        card: row.card
        border.color: row.isDragged ? Theme.primaryColor : edgeColor

        lead: AppText {
            anchors.centerIn: parent
            text: row.number
            look: Theme.titleMedium
            color: Theme.distinct("#673AB7")
        }
        IconButton {
            icon.name: "delete"
            iconSize: 22
            text: Tr.t("admin.songs.delete")
            color: Theme.dangerTextColor
            onClicked: row.removed()
        }
        Pressable {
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
