import QtQuick
import Tavu.Rooms
import Tavu.Ui

// The room that waits behind the sign-in.
PromptCard {
    id: row

    required property roomSummary room

    Rectangle {
        width: 60
        height: 60
        radius: 12
        color: Theme.isDarkTheme ? "#252A38" : "#F0F3F8"

        AppIcon {
            anchors.centerIn: parent
            icon: row.room.isLocked ? "lock" : "meeting-room"
            size: 28
            color: row.color
        }
    }
}
