import QtQuick
import Tavu.Cameras
import Tavu.Room
import Tavu.Ui

// The common part of the sheets about the user's camera: how requests are answered, and a list of people.
BottomSheet {
    id: sheet

    required property string heading
    required property string headingIcon
    required property string emptyText // shown while each request is to be answered one by one
    required property CameraPeople people
    property alias row: rows.delegate
    readonly property CameraViewers viewers: RoomController.cameraViewers

    component ModeChip: OptionChip {
        required property int mode

        width: (parent.width - 16) / 3
        selected: sheet.viewers.cameraRequestMode === mode
        onClicked: sheet.viewers.cameraRequestMode = selected ? CameraViewers.Manual : mode
    }

    Row {
        width: parent.width
        spacing: 10

        AppIcon {
            anchors.verticalCenter: parent.verticalCenter
            icon: sheet.headingIcon
            size: 24
            color: Theme.primaryColor
        }
        AppText {
            anchors.verticalCenter: parent.verticalCenter
            text: sheet.heading
            look: Theme.titleLarge
        }
    }
    Row {
        width: parent.width
        spacing: 8

        ModeChip { mode: CameraViewers.AutoAccept; icon.name: "check-circle"; text: Tr.t("room.camera.auto_accept"); accent: Theme.successColor }
        ModeChip { mode: CameraViewers.Manual; icon.name: "touch-app"; text: Tr.t("room.camera.manual"); accent: "#2196F3" }
        ModeChip { mode: CameraViewers.AutoReject; icon.name: "block"; text: Tr.t("room.camera.auto_reject"); accent: Theme.dangerColor }
    }
    Rectangle {
        width: parent.width
        height: 1
        color: Theme.themedBorderColor
    }
    AppText {
        width: parent.width
        visible: rows.count === 0
        topPadding: 32
        bottomPadding: 32
        text: {
            switch (sheet.viewers.cameraRequestMode) {
            case CameraViewers.AutoAccept:
                return Tr.t("room.camera.auto_accept_active")
            case CameraViewers.AutoReject:
                return Tr.t("room.camera.auto_reject_active")
            default:
                return sheet.emptyText
            }
        }
        font.pixelSize: 13
        color: Theme.secondaryTextColor
        horizontalAlignment: Text.AlignHCenter
    }
    // The sheet stands on the window's lower edge, so another height would move all rows. It keeps its height while
    // somebody aims at one.
    Item {
        id: place

        width: parent.width
        visible: rows.count > 0
        clip: true

        Binding on height { value: list.height; when: !aim.isHolding; restoreMode: Binding.RestoreNone }
        Column {
            id: list

            width: parent.width

            Repeater {
                id: rows

                model: StillRows { id: still; source: sheet.people; isHeld: aim.isHolding }
            }
        }
        ListAim { id: aim; count: still.count }
    }
}
