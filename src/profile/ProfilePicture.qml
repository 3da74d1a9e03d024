import QtQuick
import Tavu.Profile
import Tavu.Ui

// The user's picture. A click lets him choose another one.
Pressable {
    id: button

    required property ProfileEditor editor

    width: 120
    height: 120
    radius: 60
    enabled: !editor.isUploadingPicture
    text: Tr.t("profile.image.change_title")
    onClicked: editor.pickAndUploadProfilePicture()

    background: Rectangle {
        radius: 60
        color: Theme.isDarkTheme ? "#252C3A" : "#E8ECF2"
        border.width: 3
        border.color: button.editor.accent
    }
    contentItem: Item {
        AppIcon {
            anchors.centerIn: parent
            visible: picture.status !== Picture.Ready && chosen.status !== Image.Ready
            icon: "person"
            size: 60
            color: Theme.secondaryTextColor
        }
        Picture {
            id: picture

            anchors.fill: parent
            anchors.margins: 3
            visible: chosen.status !== Image.Ready
            address: button.editor.pictureAddress
            radius: 57
        }
        Image {
            id: chosen

            anchors.fill: parent
            anchors.margins: 3
            asynchronous: true
            autoTransform: true
            fillMode: Image.PreserveAspectCrop
            source: button.editor.pickedPicture
            sourceSize.width: 240
            sourceSize.height: 240
            layer.enabled: status === Image.Ready && GraphicsInfo.api !== GraphicsInfo.Software
            layer.effect: RoundedLayer { radius: 57 }
        }
        Rectangle {
            anchors.fill: parent
            visible: button.editor.isUploadingPicture
            radius: 60
            color: "#73000000"

            BusyIndicator { anchors.centerIn: parent; width: 30; height: 30; color: "#FFFFFF" }
        }
        Rectangle {
            anchors.right: parent.right
            anchors.bottom: parent.bottom
            LayoutMirroring.enabled: false
            width: 34
            height: 34
            radius: 17
            visible: !button.editor.isUploadingPicture
            color: button.editor.accent
            border.width: 2
            border.color: "#FFFFFF"

            SoftShadow { anchors.fill: parent; radius: 17; blur: 4; drop: 2; color: "#33000000" }
            AppIcon { anchors.centerIn: parent; icon: "photo-camera"; size: 18; color: "#FFFFFF" }
        }
    }
}
