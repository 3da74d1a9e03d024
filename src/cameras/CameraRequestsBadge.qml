import QtQuick
import Tavu.Ui

// How many people wait for permission to watch.
Pressable {
    id: badge

    required property int count

    visible: count > 0
    text: count + " " + Tr.t("room.camera.request_label")
    horizontalPadding: 14
    verticalPadding: 8
    radius: 20

    contentItem: Row {
        spacing: 8
        layoutDirection: Tr.rightToLeft ? Qt.RightToLeft : Qt.LeftToRight // CameraLayer isn't mirrored

        AppIcon {
            anchors.verticalCenter: parent.verticalCenter
            icon: "videocam"
            size: 20
            color: "#FFFFFF"
        }
        AppText {
            anchors.verticalCenter: parent.verticalCenter
            text: badge.count
            color: "#FFFFFF"
            font.weight: Font.Bold
        }
        AppText {
            anchors.verticalCenter: parent.verticalCenter
            text: Tr.t("room.camera.request_label")
            color: "#FFFFFF"
            font.pixelSize: 12
        }
    }
    background: Rectangle {
        radius: 20
        color: badge.down || badge.hovered ? "#1565C0" : "#1976D2"

        SoftShadow { anchors.fill: parent; radius: 20; blur: 8; drop: 2 }
    }
}
