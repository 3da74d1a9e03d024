import QtQuick
import Tavu.Browse
import Tavu.Ui

// Below rooms that are not all: says so, and fetches the others.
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
