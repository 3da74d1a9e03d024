import QtQuick
import Tavu.Ui

// The place for a web page. It shows that the page loads, or why it can't be shown. The page is an item with `loading`
// and `failed`, loaded by its address, as builds without a web view don't have its file.
Item {
    id: place

    required property string view
    required property string failure
    property string retryText: Tr.t("common.retry")
    property color accent: Theme.primaryColor
    readonly property bool failed: page.item?.["failed"] ?? false

    signal wanted // the page shall be loaded, for the first time or again; answered by show()

    function show(values: var) {
        page.setSource("")
        page.setSource(view, values)
    }

    Loader { id: page; anchors.fill: parent }
    Timer { // starting the web engine blocks the window, so animations must end first
        interval: 300
        running: true
        onTriggered: place.wanted()
    }
    BusyIndicator {
        anchors.centerIn: parent
        visible: page.item?.["loading"] ?? true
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
