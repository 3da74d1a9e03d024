import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// The page of the open tab, below a header that scrolls away with it and a bar that stays. A page is a Flickable. The
// view that contains all this places the header and the bar:
//
//     TabPages { id: pages; headerHeight: 164; barHeight: 52; page: gallery }
//     Header { y: -pages.hidden }
//     Bar { y: 164 - pages.hidden }
Loader {
    id: pages

    required property real headerHeight
    required property real barHeight
    property Component page
    readonly property Flickable flickable: item as Flickable
    readonly property real scrolled: flickable ? flickable.contentY - flickable.originY + flickable.topMargin : 0
    // How much of the header has scrolled away.
    readonly property real hidden: Math.max(0, Math.min(headerHeight, scrolled))
    property real kept: 0 // the same for the page before: the next one begins with it
    property real origin: 0 // where the page began before its heading got larger

    function placePage() { flickable.contentY = flickable.originY + kept - headerHeight - barHeight }
    function scrollToTop() { toTop.restart() }

    onPageChanged: {
        kept = hidden
        sourceComponent = page
    }
    // The header stays as far away as it was on the page before.
    onLoaded: {
        flickable.topMargin = Qt.binding(() => headerHeight + barHeight)
        flickable.bottomMargin = Qt.binding(() => Math.max(16, flickable.height - barHeight - flickable.contentHeight))
        placePage()
        origin = flickable.originY
        if (flickable.T.ScrollBar.vertical)
            flickable.T.ScrollBar.vertical.topPadding = Qt.binding(() => headerHeight - hidden + barHeight + 4)
    }
    onBarHeightChanged: if (flickable) placePage()

    Connections {
        target: pages.flickable
        // A list's own heading gets larger when its rows have come. That must not push the header away.
        function onOriginYChanged() {
            const grown = pages.origin - pages.flickable.originY
            pages.origin = pages.flickable.originY
            if (!pages.flickable.moving && pages.scrolled - grown <= pages.headerHeight)
                pages.flickable.contentY -= grown
        }
    }
    NumberAnimation { id: toTop; target: pages.flickable; property: "contentY"; to: -pages.headerHeight - pages.barHeight; duration: 350; easing.type: Easing.OutCubic }
}
