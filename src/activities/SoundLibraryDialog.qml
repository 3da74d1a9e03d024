import QtQuick
import Tavu.Activities
import Tavu.Ui

// The list of the user's own songs.
AppPopup {
    id: dialog

    readonly property real largestHeight: parent ? parent.height - 48 : 0

    maximumWidth: 400
    width: Math.min(maximumWidth, parent ? parent.width - 40 : maximumWidth)
    height: Math.min(largestHeight, Math.max(480, Math.min(Math.round((largestHeight + 48) * 0.82), 720)))
    padding: 1 // the border's width

    // After adding a song the user may want to add another, so notices must not cover the button.
    noticeEdge: parent ? parent.height - y - height + 60 : -1

    background: Rectangle {
        radius: 20
        color: Theme.isDarkTheme ? "#151A24" : "#F3F5F8"
        border.color: Theme.isDarkTheme ? "#24FFFFFF" : "#14000000"

        SoftShadow { anchors.fill: parent; radius: 20; blur: 32; drop: 12; color: "#40000000" }
    }
    contentItem: UserSongsPanel { onCloseWanted: dialog.close() }
}
