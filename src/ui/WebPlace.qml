import QtQuick
import Tavu.Ui

// Where a page of the web comes in: before it the wheel that turns, instead of it why it isn't there. The page is an item
// with `loading` and `failed`, loaded by its address, as builds without a web view don't have it.
Item {
    id: place

    required property string view
    required property string failure
    property string retryText: Tr.t("common.retry")
    property color accent: Theme.primaryColor
    readonly property bool failed: page.item?.failed ?? false

    signal wanted // and wanted anew: answered by show()

    function show(values: var) {
        page.setSource("")
        page.setSource(view, values)
    }

    Loader { id: page; anchors.fill: parent }
    Timer { // the web engine's start holds the window, so what moves comes to rest before
        interval: 300
        running: true
        onTriggered: place.wanted()
    }
    BusyIndicator {
        anchors.centerIn: parent
        visible: page.item?.loading ?? true
        color: place.accent
    }
    StatePanel {
        anchors.centerIn: parent
        visible: place.failed
        icon: "error-outline"
        color: place.accent
        title: place.failure
        actionText: place.retryText
        hasAction: true
        onAction: place.wanted()
    }
}
