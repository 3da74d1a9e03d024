import QtQuick
import QtQuick.Layouts
import Tavu.Cameras
import Tavu.Ui

// The camera of somebody who lets the user watch.
AppDialog {
    id: dialog

    required property string identity
    required property string name

    title: Tr.t("participants.video.camera_title", {name: name})
    icon: "videocam"
    iconColor: Theme.primaryColor
    hasCloseButton: true

    Rectangle {
        Layout.fillWidth: true
        implicitWidth: 400
        implicitHeight: 300
        radius: 12
        color: "#000000"

        CameraPicture {
            anchors.fill: parent
            visible: CameraDialogs.isShown
            identity: dialog.identity
            radius: 12
        }
        Column {
            anchors.centerIn: parent
            width: parent.width - 32
            spacing: 12
            visible: !CameraDialogs.isShown

            AppIcon {
                anchors.horizontalCenter: parent.horizontalCenter
                icon: "videocam-off"
                size: 48
                color: "#9E9E9E"
            }
            AppText {
                width: parent.width
                text: Tr.t("participants.video.camera_unavailable")
                color: "#BDBDBD"
                horizontalAlignment: Text.AlignHCenter
            }
        }
    }
}
