import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// A card that opens beside what was tapped. Once it has been seen it grows only downwards, and then scrolls: what comes
// late must not push other things under the pointer. Opened by Dialogs.showFloatingPanelDialog.
AppPopup {
    id: panel

    required property Item anchorItem
    property var anchorPoint // a point in the anchor, when a menu was asked for there
    property rect anchorBox // kept, as the anchor may be deleted while the panel is open: it can be a row of a list
    property string title
    property real inset: 12 // the space around the contents
    property Item unfoldedItem // the part that unfolds next, and is scrolled into view
    default property alias body: column.data
    readonly property size window: parent ? Qt.size(parent.width, parent.height) : Qt.size(0, 0)
    property real expectedHeight: 0 // of what is still to come when it opens; it finds a place where that fits, too
    readonly property point bestPlace: FloatingPlace.anchoredPanelOffset(anchorBox, implicitHeight + expectedHeight, window)
    property point place
    property bool isPlaced: false

    function scrollToUnfolded() {
        if (!unfoldedItem)
            return
        const top = unfoldedItem.mapToItem(column, 0, 0).y
        scrolling.to = Math.max(0, Math.min(top, flickable.contentHeight - flickable.height))
        scrolling.restart()
    }
    function findAnchor() {
        isPlaced = false
        if (anchorItem && parent && anchorPoint) {
            const place = anchorItem.mapToItem(parent, anchorPoint)
            anchorBox = Qt.rect(place.x, place.y, 1, 1)
        } else if (anchorItem) {
            anchorBox = FloatingPlace.findAnchorBox(anchorItem, parent)
        }
        place = bestPlace
    }

    x: place.x
    y: place.y
    width: FloatingPlace.panelWidth
    height: Math.min(implicitHeight, FloatingPlace.roomBelow(place.y, window))
    margins: -1 // none: FloatingPlace keeps the panel in the window
    surfaceColor: Theme.isDarkTheme ? "#12151C" : "#F2F4F7"
    enter: null
    exit: null
    onAboutToShow: findAnchor()
    onWindowChanged: findAnchor()
    onBestPlaceChanged: if (!isPlaced) place = bestPlace

    readonly property Connections firstPicture: Connections {
        target: panel.visible && !panel.isPlaced ? panel.contentItem.Window.window : null
        function onAfterAnimating() { panel.isPlaced = true } // now its height is known
    }

    T.Overlay.modal: Rectangle { color: "#47000000" }

    background: Rectangle {
        radius: 14
        color: panel.surfaceColor
        border.width: Theme.isDarkTheme ? 1 : 0
        border.color: "#14FFFFFF"

        SoftShadow { anchors.fill: parent; radius: 14; blur: 28; drop: 8; color: "#73000000" }
    }

    contentItem: Item {
        implicitHeight: header.height + column.implicitHeight
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        Item {
            id: header

            width: parent.width
            height: panel.title === "" ? 0 : nameBox.height + 22
            visible: panel.title !== ""

            Rectangle {
                id: nameBox

                x: 12
                y: 12
                width: parent.width - 24
                height: name.height + 26
                radius: 14
                color: Theme.isDarkTheme ? "#1A1F28" : "#FFFFFF"
                border.color: Theme.isDarkTheme ? "#52B8BCC6" : "#66B8BCC6"

                component AccentLine: Rectangle {
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: parent.width * 0.45
                    height: 1.5
                    gradient: Gradient {
                        orientation: Gradient.Horizontal
                        GradientStop { position: 0; color: Theme.tint(Theme.primaryColor, 0) }
                        GradientStop { position: 0.5; color: Theme.primaryColor }
                        GradientStop { position: 1; color: Theme.tint(Theme.primaryColor, 0) }
                    }
                }

                AccentLine { y: 7 }
                AppText {
                    id: name

                    x: 12
                    y: 13
                    width: parent.width - 24
                    text: panel.title
                    look: Theme.titleMedium
                    font.weight: Font.DemiBold
                    horizontalAlignment: Text.AlignHCenter
                    maximumLineCount: 2
                }
                AccentLine { y: parent.height - 8.5 }
            }
        }
        Flickable {
            id: flickable

            anchors.fill: parent
            anchors.topMargin: header.height
            contentHeight: column.implicitHeight
            boundsBehavior: Flickable.StopAtBounds
            clip: contentHeight > height
            onContentHeightChanged: Qt.callLater(panel.scrollToUnfolded)
            T.ScrollBar.vertical: AppScrollBar { isSlim: true } // beside the cards

            NumberAnimation {
                id: scrolling

                target: flickable
                property: "contentY"
                duration: 300
                easing.type: Easing.OutCubic
                onFinished: panel.unfoldedItem = null
            }
            Column {
                id: column

                x: panel.inset
                width: flickable.width - 2 * panel.inset
                spacing: 12
                topPadding: panel.title === "" ? panel.inset : 0
                bottomPadding: panel.inset
            }
        }
    }
}
