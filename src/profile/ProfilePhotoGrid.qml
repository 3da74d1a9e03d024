import QtQuick
import QtQuick.Templates as T
import Tavu.Profile
import Tavu.Ui

// The member's photos. Only thumbnails in sight are created.
GridView {
    id: grid

    required property OpenProfile profile

    signal photoClicked(photo: var)

    leftMargin: 20 // leaves room for the scroll bar
    rightMargin: 12
    cellWidth: (width - leftMargin - rightMargin) / 3
    cellHeight: cellWidth
    cacheBuffer: 100
    model: profile.photos
    boundsBehavior: Flickable.StopAtBounds
    pixelAligned: true
    keyNavigationEnabled: false
    T.ScrollBar.vertical: AppScrollBar {}

    header: Item { height: 12 }
    footer: Item {
        width: grid.width - 32
        height: visible ? 200 : 0
        visible: grid.count === 0

        StatePanel {
            anchors.fill: parent
            loading: grid.profile.arePhotosLoading
            icon: grid.profile.photosError !== "" ? "error-outline" : "photo-library"
            text: loading ? "" : grid.profile.photosError !== "" ? grid.profile.photosError : Tr.t("profile.gallery.empty")
            hasAction: grid.profile.photosError !== ""
            onAction: grid.profile.reloadPhotos()
        }
    }

    delegate: Item {
        id: cell

        required property var modelData

        width: grid.cellWidth
        height: grid.cellHeight

        PhotoThumbnail {
            width: parent.width - 8
            height: parent.height - 8
            photo: cell.modelData
            comments: grid.profile.comments(photo.id)
            onClicked: grid.photoClicked(photo)
        }
    }
}
