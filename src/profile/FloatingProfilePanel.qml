import QtQuick
import QtQuick.Templates as T
import Tavu.Profile
import Tavu.Ui

// Somebody's profile in a panel over the window; one of his photos can be open on top of it. The user moves the panel
// by its header, but never out of the window.
AppPopup {
    id: panel

    required property OpenProfile profile
    property var openPhoto: null // a ProfileGalleryImage, or null
    property point place: Qt.point(most.x / 2, most.y / 2)
    property point grabbedAt
    readonly property point most: parent ? Qt.point(parent.width - width, parent.height - height) : Qt.point(0, 0)

    function inside(wanted: point): point {
        return Qt.point(Math.max(0, Math.min(wanted.x, most.x)), Math.max(0, Math.min(wanted.y, most.y)))
    }

    function closePhoto() { askToLeave(() => openPhoto = null) }

    x: inside(place).x
    y: inside(place).y
    width: Math.min(400, parent ? parent.width : 400)
    height: Math.min(900, parent ? parent.height : 900)
    margins: 0
    surfaceColor: Theme.themePageBackgroundColor
    hasChanges: (photoView.item as PhotoCommentsView)?.hasDraft ?? false
    closePolicy: hasChanges ? T.Popup.NoAutoClose
                 : openPhoto ? T.Popup.CloseOnPressOutside : T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside
    backShortcut.enabled: opened && !openPhoto
    onAboutToShow: profile.setOwner(panel)
    // Turns off the centring, so that the panel stays where it is until the user drags it.
    onOpened: place = Qt.point(x, y)

    background: Rectangle {
        radius: 20
        color: panel.surfaceColor

        SoftShadow { anchors.fill: parent; radius: 20; blur: 28; drop: 10; color: "#4D000000" }
    }

    contentItem: FocusScope {
        LayoutMirroring.enabled: panel.profile.isRightToLeft // in the direction of the owner's language, not the user's
        LayoutMirroring.childrenInherit: true
        clip: true

        ProfileView {
            anchors.fill: parent
            visible: !panel.openPhoto
            profile: panel.profile
            onCloseClicked: panel.close()
            onPhotoClicked: photo => panel.openPhoto = photo
            onPeopleClicked: areLikers => people.show(areLikers)
            onGrabbed: panel.grabbedAt = Qt.point(panel.x, panel.y)
            onDragged: by => panel.place = panel.inside(Qt.point(panel.grabbedAt.x + by.x, panel.grabbedAt.y + by.y))
        }
        Loader {
            id: photoView

            anchors.fill: parent
            active: panel.openPhoto !== null
            focus: active
            Keys.onEscapePressed: panel.closePhoto() // without this the key would close the whole panel
            sourceComponent: PhotoCommentsView {
                photo: panel.openPhoto
                comments: panel.profile.comments(photo.id)
                tallest: 0.28 * (panel.parent?.height ?? 720)
                onBackClicked: panel.closePhoto()
            }
        }
    }

    BackShortcut { enabled: panel.opened && panel.openPhoto !== null; onActivated: panel.closePhoto() }
    Loader {
        id: people

        function show(areLikers: bool) { (item as FollowersSheet).show(areLikers) }

        active: panel.profile.people !== null
        sourceComponent: FollowersSheet {
            parent: panel.parent
            people: panel.profile.people
        }
    }
}
