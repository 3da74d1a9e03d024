import QtQuick
import Tavu.Browse
import Tavu.Ui

// Shown below a list that isn't complete: says so, and offers to load the rest.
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
