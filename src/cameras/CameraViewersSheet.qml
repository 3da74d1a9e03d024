import QtQuick
import Tavu.Cameras
import Tavu.Room
import Tavu.Ui

// Who watches the user's camera.
CameraPeopleSheet {
    heading: Tr.t("room.camera.viewers_title")
    headingIcon: "visibility"
    emptyText: Tr.t("room.camera.no_viewers")
    people: RoomController.cameraViewers.cameraViewersApproved
    row: CameraPerson {
        id: person

        required property string identity

        hint: Tr.t("room.camera.watching")

        AppButton {
            kind: AppButton.Plain
            danger: true
            icon.name: "videocam-off"
            text: Tr.t("room.camera.disconnect_label")
            onClicked: CameraDialogs.removeViewer(person.identity)
        }
    }
}
