import QtQuick
import Tavu.Browse
import Tavu.Ui

// Stands below an incomplete list, and offers to load the other rooms.
Column {
    spacing: 4

    AppText {
        width: parent.width
        text: Tr.t("rooms.incomplete")
        color: Theme.secondaryTextColor
        horizontalAlignment: Text.AlignHCenter
    }
    AppButton {
        anchors.horizontalCenter: parent.horizontalCenter
        kind: AppButton.Plain
        text: Tr.t("rooms.load_rest")
        onClicked: RoomListTabs.loadOtherRooms()
    }
}
