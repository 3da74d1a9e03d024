import QtQuick
import Tavu.Admin
import Tavu.Ui

// The room's picture. In premium rooms staff can replace it here.
Rectangle {
    id: card

    required property RoomSettingsForm tab

    implicitHeight: column.height + 24
    radius: Theme.radius
    color: Theme.themeForegroundColor
    border.color: Theme.tint(Theme.themedBorderColor, Theme.isDarkTheme ? 0.5 : 1)

    Column {
        id: column

        x: 12
        y: 12
        width: parent.width - 24
        spacing: 12

        AppText { width: parent.width; text: Tr.t("admin.settings_image_desc"); look: Theme.titleSmall }
        Row {
            width: parent.width
            spacing: 14

            Rectangle {
                width: 80
                height: 80
                radius: Theme.radius
                color: Theme.mutedSurfaceColor
                border.color: Theme.themedBorderColor

                AppIcon {
                    anchors.centerIn: parent
                    visible: !card.tab.isUploading && saved.status !== Picture.Ready && chosen.status !== Image.Ready
                    icon: "image"
                    size: 32
                    color: Theme.secondaryGrey
                }
                Picture {
                    id: saved

                    anchors.fill: parent
                    visible: !card.tab.isUploading && chosen.status !== Image.Ready
                    address: card.tab.settings.roomImageUrl
                    radius: Theme.radius
                    opacity: card.tab.isPremium ? 1 : 0.5
                }
                Image {
                    id: chosen

                    anchors.fill: parent
                    anchors.margins: 1
                    visible: !card.tab.isUploading
                    asynchronous: true
                    autoTransform: true
                    fillMode: Image.PreserveAspectCrop
                    source: card.tab.pickedImage
                    sourceSize.width: 160
                    sourceSize.height: 160
                }
                BusyIndicator {
                    anchors.centerIn: parent
                    width: 30
                    height: 30
                    visible: card.tab.isUploading
                }
            }
            Column {
                width: parent.width - 94
                spacing: 8

                PremiumOnly {
                    anchors.left: parent.left
                    visible: !card.tab.isPremium
                    width: Math.min(implicitWidth, parent.width)
                    text: Tr.t("admin.settings_image_premium_only")
                }
                AppButton {
                    anchors.left: parent.left
                    visible: card.tab.isPremium
                    busy: card.tab.isUploading
                    icon.name: "upload"
                    text: Tr.t(busy ? "admin.settings_uploading" : "admin.settings_upload_image")
                    onClicked: card.tab.chooseImage()
                }
                AppText {
                    width: parent.width
                    text: Tr.t("admin.settings_image_tip")
                    font.pixelSize: 11
                    color: Theme.secondaryTextColor
                }
            }
        }
    }
}
