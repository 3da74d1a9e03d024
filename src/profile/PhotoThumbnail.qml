import QtQuick
import Tavu.Profile
import Tavu.Ui

// One photo in the grid, with its caption and the number of its comments.
Pressable {
    id: tile

    required property var photo // a ProfileGalleryImage
    required property PhotoComments comments

    text: photo.caption !== "" ? photo.caption : Tr.t("profile.view.tab_photos")
    radius: 10
    ringGap: -2
    Component.onCompleted: comments.loadOnce()

    background: Rectangle { radius: tile.radius; color: Theme.isDarkTheme ? "#3D3D3D" : "#EEEEEE" }
    contentItem: Item {
        AppIcon { anchors.centerIn: parent; visible: picture.status === Picture.Failed; icon: "broken-image"; size: 32; color: Theme.secondaryGrey }
        Picture { id: picture; anchors.fill: parent; address: tile.photo.address; radius: tile.radius; largest: 512; retries: 1 }
        GradientBox {
            anchors.bottom: parent.bottom
            width: parent.width
            height: caption.height + 20
            visible: caption.text !== ""
            radius: tile.radius
            direction: GradientBox.Vertical
            colors: ["#00000000", "#B3000000"]

            AppText {
                id: caption

                x: 8
                anchors.bottom: parent.bottom
                anchors.bottomMargin: 4
                width: parent.width - 16
                text: tile.photo.caption
                look: Theme.labelSmall
                color: "#FFFFFF"
                maximumLineCount: 2
            }
        }
        Rectangle {
            x: 6
            y: 6
            width: number.width + 30
            height: 20
            radius: 10
            visible: tile.comments.rows.count > 0
            color: "#99000000"

            AppIcon { x: 6; anchors.verticalCenter: parent.verticalCenter; icon: "comment"; size: 12; color: "#FFFFFF" }
            AppText { id: number; x: 22; anchors.verticalCenter: parent.verticalCenter; text: tile.comments.rows.count; look: Theme.labelSmall; color: "#FFFFFF" }
        }
    }
}
