import QtQuick
import QtQuick.Templates as T
import Tavu.Admin
import Tavu.Ui

TabFrame {
    id: view

    required property RoomSongList tab

    isKnown: tab.isKnown
    errorText: tab.errorText
    onRetry: tab.reload()

    Column {
        id: top

        x: 20
        width: parent.width - 40
        spacing: 10

        SwitchCard {
            width: parent.width
            icon: isOn ? "music-note" : "music-off"
            accent: isOn ? "#673AB7" : "#9E9E9E"
            title: Tr.t("admin.songs.enable_music")
            hint: Tr.t("admin.songs.enable_music_desc")
            isOn: view.tab.isMusicEnabled
            onToggledTo: on => view.tab.enableMusic(on)
        }
        AppButton {
            width: parent.width
            kind: AppButton.Outlined
            busy: view.tab.isUploading
            icon.name: "add"
            text: Tr.t(busy ? "admin.songs.uploading" : "admin.songs.add_song")
            onClicked: view.tab.addSong()
        }
        AppText {
            width: parent.width
            text: view.tab.countText
            look: Theme.bodySmall
            color: Theme.secondaryTextColor
        }
    }
    StatePanel {
        anchors.fill: parent
        anchors.topMargin: top.height
        visible: view.tab.rows.count === 0
        icon: "library-music"
        title: Tr.t("admin.songs.empty")
        text: Tr.t("admin.songs.empty_hint")
    }
    ListView {
        id: list

        readonly property int step: 72 // the height of a SongRow
        property int dragged: -1 // the row that the user drags, or -1
        property real pulled: 0  // how far the pointer has moved
        property real start: 0   // the list's scroll position when the drag began
        readonly property real way: pulled + contentY - start
        readonly property int target: Math.max(0, Math.min(count - 1, Math.floor(dragged + way / step + 0.5)))
        readonly property int place: target > dragged ? target + 1 : target // the song will be placed before this row

        // Moves the dragged row, and scrolls the list while the row is held near one of its edges.
        function drag(row: int, by: real) {
            if (dragged < 0)
                start = contentY
            dragged = row
            pulled = by
            const y = row * step + way + originY - contentY
            const end = y < 0 ? originY : y > height - step ? Math.max(originY, originY + contentHeight - height) : contentY
            if (end === contentY) {
                scrolling.stop()
            } else if (!scrolling.running || scrolling.to !== end) {
                scrolling.to = end
                scrolling.duration = 3 * Math.abs(end - contentY)
                scrolling.restart()
            }
        }
        function drop() {
            scrolling.stop()
            const row = dragged, before = place
            dragged = -1
            if (row >= 0)
                view.tab.moveSong(row, before)
        }

        anchors.fill: parent
        anchors.topMargin: top.height + 8
        model: view.tab.rows
        clip: true
        interactive: dragged < 0
        bottomMargin: 16
        boundsBehavior: Flickable.StopAtBounds
        keyNavigationEnabled: false // the list's own highlight would hide which song has the keyboard
        T.ScrollBar.vertical: AppScrollBar {}
        move: Transition { NumberAnimation { property: "y"; duration: 160; easing.type: Easing.OutCubic } }
        moveDisplaced: Transition { NumberAnimation { property: "y"; duration: 160; easing.type: Easing.OutCubic } }

        // Keeps the dragged row alive when it is scrolled out of sight; deleting it would end the drag.
        cacheBuffer: 2000
        delegate: SongRow {
            required property int index

            anchors.horizontalCenter: parent?.horizontalCenter
            width: list.width - 40
            number: index + 1
            isDragged: list.dragged === index
            way: isDragged ? list.way : 0
            onRemoved: view.tab.rows.choose(index, "delete")
            onDraggedBy: y => list.drag(index, y)
            onDropped: list.drop()
            onMoved: by => view.tab.moveSong(index, by < 0 ? index - 1 : index + 2) // down: behind the next row
        }

        Rectangle {
            parent: list.contentItem
            x: 20
            y: list.originY + list.place * list.step - 5
            width: list.width - 40
            height: 2
            radius: 1
            visible: list.dragged >= 0
            color: Theme.primaryColor
        }
        NumberAnimation { id: scrolling; target: list; property: "contentY" }
    }
}
