import QtQuick
import Tavu.Profile
import Tavu.Ui

// The dialog in which the user edits his own profile and his photos.
AppPopup {
    id: screen

    required property ProfileEditor editor
    readonly property color ground: Theme.isDarkTheme ? "#151A24" : "#F3F5F8"

    hasChanges: editor.form.hasChanged
    width: parent ? Math.min(parent.width - 32, Math.max(320, Math.min(480, 0.94 * parent.width))) : 480
    height: parent ? Math.min(parent.height - 32, Math.max(520, Math.min(820, 0.88 * parent.height))) : 600

    background: Rectangle {
        radius: 20
        color: screen.ground

        SoftShadow { anchors.fill: parent; radius: 20; blur: 28; drop: 10; color: Theme.isDarkTheme ? "#8C000000" : "#47000000" }
    }

    contentItem: Item {
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        ProfileEditorHeader {
            id: header

            width: parent.width
            editor: screen.editor
            current: pages.current
            onChosen: tab => pages.current = tab
            onCloseClicked: screen.askToLeave()
        }
        TabFrame {
            anchors.fill: parent
            anchors.topMargin: header.height
            isKnown: screen.editor.isKnown
            isLoading: screen.editor.isLoading
            errorText: screen.editor.errorText
            onRetry: screen.editor.reload()

            ProfileEditorPages { id: pages; anchors.fill: parent; editor: screen.editor }
        }
    }
}
