import QtQuick
import QtQuick.Templates as T
import Tavu.App
import Tavu.Ui

// The open pages, each above the one before.
T.StackView {
    id: pages

    // What notices leave free at the lower edge of the open page
    readonly property real noticeMargin: (currentItem as Page)?.noticeMargin ?? 0

    function back() {
        const page = pages.currentItem as Page
        if (page)
            page.back()
    }

    Component.onCompleted: Navigator.restart(LaunchGate.initialRoute())

    Connections {
        target: Navigator

        function onPushed(page, values) { pages.push(page, values) }
        function onPopped() { pages.pop() }
        function onReplaced(page, values) { pages.replace(page, values) }
        function onRestarted(page, values) { pages.replace(null, page, values) }
    }
    FocusInSight { within: pages }
    // Until the gate is open, the splash picture covers the pages.
    BackShortcut { enabled: LaunchGate.open; onActivated: pages.back() }
    TapHandler {
        acceptedButtons: Qt.BackButton
        acceptedDevices: PointerDevice.Mouse // a finger has no such button, and would go back with each tap
        onTapped: pages.back()
    }

    pushEnter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: 180 }
        NumberAnimation { property: "y"; from: 40; to: 0; duration: 220; easing.type: Easing.OutCubic }
    }
    pushExit: Transition { PauseAnimation { duration: 220 } }
    // A page that was left while it still came in would else stay invisible.
    popEnter: Transition {
        PropertyAction { property: "opacity"; value: 1 }
        PropertyAction { property: "y"; value: 0 }
    }
    popExit: Transition {
        NumberAnimation { property: "opacity"; to: 0; duration: 160 }
        NumberAnimation { property: "y"; to: 40; duration: 160; easing.type: Easing.InCubic }
    }
    replaceEnter: Transition { NumberAnimation { property: "opacity"; from: 0; to: 1; duration: 220 } }
    replaceExit: Transition { PauseAnimation { duration: 220 } }
}
