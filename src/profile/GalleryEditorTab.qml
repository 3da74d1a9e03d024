import QtQuick
import QtQuick.Templates as T
import Tavu.Profile
import Tavu.Ui

// The user's own photos. He can add photos here and delete them.
GridView {
    id: grid

    required property ProfileEditor editor
    readonly property PagedRows images: editor.gallery.images

    model: images
    topMargin: 16
    bottomMargin: 24
    leftMargin: 15
    rightMargin: 15
    cellWidth: Math.floor((width - 30) / 3)
    cellHeight: cellWidth
    clip: true
    boundsBehavior: Flickable.StopAtBounds
    keyNavigationEnabled: false // the grid's own highlight would hide which photo has the keyboard
    T.ScrollBar.vertical: AppScrollBar {}

    FocusInSight { within: grid }

    header: Item {
        width: grid.cellWidth * 3
        height: 60

        AppButton {
            x: 5
            width: parent.width - 10
            enabled: grid.images.isKnown && !grid.editor.isSaving
            color: grid.editor.accent
            icon.name: "add-photo-alternate"
            text: Tr.t("profile.gallery.add_title")
            onClicked: grid.editor.gallery.addGalleryPhoto()
        }
    }
    footer: Item {
        width: grid.cellWidth * 3
        height: card.visible ? card.height : 0

        ProfileCard {
            id: card

            x: 5
            width: parent.width - 10
            visible: grid.images.count === 0
            accent: grid.editor.accent

            StatePanel {
                width: parent.width
                loading: grid.images.isLoading
                icon: grid.images.hasFailed ? "error-outline" : "photo-library"
                color: grid.images.hasFailed ? Theme.dangerColor : grid.editor.accent
                text: loading ? "" : Tr.t(grid.images.hasFailed ? "profile.error.photos_failed" : "profile.gallery.empty")
                hasAction: grid.images.hasFailed
                onAction: grid.images.reload()
            }
        }
    }

    delegate: Item {
        id: tile

        required property var entry

        width: grid.cellWidth
        height: grid.cellHeight

        Rectangle {
            anchors.fill: parent
            anchors.margins: 5
            radius: 14
            color: Theme.isDarkTheme ? "#252C3A" : "#E8ECF2"

            AppIcon {
                anchors.centerIn: parent
                visible: photo.status === Picture.Failed
                icon: "broken-image"
                size: 32
                color: Theme.secondaryTextColor
            }
            Picture { id: photo; anchors.fill: parent; address: tile.entry.address; radius: 14 }
            IconButton {
                anchors.right: parent.right
                anchors.top: parent.top
                anchors.margins: 6
                LayoutMirroring.enabled: false
                width: 30
                height: 30
                visible: tile.entry.id > 0
                iconSize: 18
                icon.name: "close"
                text: Tr.t("profile.gallery.delete")
                color: "#FFFFFF"
                background: Rectangle { radius: 15; color: "#E53935" }
                onClicked: grid.editor.gallery.deleteGalleryImage(tile.entry.id)
            }
        }
    }
}
