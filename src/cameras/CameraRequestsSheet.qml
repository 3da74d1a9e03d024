import QtQuick
import Tavu.Cameras
import Tavu.Room
import Tavu.Ui

// Who wants to watch the user's camera.
CameraPeopleSheet {
    heading: Tr.t("room.camera.requests_title")
    headingIcon: "videocam"
    emptyText: Tr.t("room.camera.no_requests")
    people: RoomController.cameraViewers.cameraViewRequests
    row: CameraPerson {
        id: person

        required property string identity

        hint: Tr.t("room.camera.wants_to_watch")

        IconButton {
            icon.name: "close"
            text: Tr.t("room.camera.deny_tooltip")
            color: Theme.dangerColor
            onClicked: CameraDialogs.deny(person.identity)
        }
        IconButton {
            icon.name: "check"
            text: Tr.t("room.camera.approve_tooltip")
            color: Theme.successColor
            onClicked: CameraDialogs.approve(person.identity)
        }
    }
}
