import QtQuick
import Tavu.App
import Tavu.Ui

// The whole window: the splash picture, the program below it, or only the request to update.
Rectangle {
    id: window

    color: Theme.themePageBackgroundColor
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true

    // Before any view is gone: whoever waits for a dialog's answer may change what the others show.
    Component.onDestruction: Dialogs.host = null

    Binding {
        target: Dialogs
        property: "host"
        value: LaunchGate.content === LaunchGate.ForcedUpdate ? null : window
    }
    Loader {
        id: content

        anchors.fill: parent
        visible: LaunchGate.open || LaunchGate.content === LaunchGate.ForcedUpdate // a covered page takes no clicks
        source: {
            switch (LaunchGate.content) {
            case LaunchGate.Application: return "AppRoot.qml"
            case LaunchGate.ForcedUpdate: return "ForcedUpdateScreen.qml"
            default: return ""
            }
        }
    }
    Loader {
        anchors.fill: parent
        active: LaunchGate.splashVisible
        sourceComponent: SplashImage {}
    }
    SnackBarHost {
        opacity: Notices.visible && !LaunchGate.splashVisible ? 1 : 0 // notices of the start wait for the first page
        parent: window.Window.contentItem ?? window
        pageMargin: (content.item as AppRoot)?.noticeMargin ?? 0
    }
}
