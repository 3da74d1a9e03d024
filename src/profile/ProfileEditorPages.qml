import QtQuick
import Tavu.Profile
import Tavu.Ui

// The editor's two pages, side by side in reading direction. The user can drag from one to the other.
Item {
    id: pages

    required property ProfileEditor editor
    property int current: 0
    property real place: 0 // which page is in sight: 0, 1, or between them while he drags
    readonly property real step: Tr.rightToLeft ? -width : width

    function showCurrent() {
        settle.to = current
        settle.restart()
    }

    clip: true
    onCurrentChanged: showCurrent()

    Loader {
        x: -pages.place * pages.step
        width: parent.width
        height: parent.height
        visible: pages.place < 1
        // The fields take their texts when they are made, so the profile must be there first.
        active: pages.editor.isKnown
        sourceComponent: ProfileEditForm { editor: pages.editor }
    }
    GalleryEditorTab {
        x: (1 - pages.place) * pages.step
        width: parent.width
        height: parent.height
        visible: pages.place > 0
        editor: pages.editor
    }
    NumberAnimation { id: settle; target: pages; property: "place"; duration: 250; easing.type: Easing.OutCubic }
    DragHandler {
        property real start

        target: null
        yAxis.enabled: false
        onActiveTranslationChanged: {
            if (active)
                pages.place = Math.max(0, Math.min(1, start - activeTranslation.x / pages.step))
        }
        onActiveChanged: {
            if (active) {
                settle.stop()
                start = pages.place
                return
            }
            if (Math.abs(pages.place - pages.current) > 0.2)
                pages.current = 1 - pages.current
            pages.showCurrent()
        }
    }
}
