import QtQuick
import Tavu.Profile
import Tavu.Ui

// The content of a profile's panel. Its header scrolls away, except for the name and the buttons. The tabs stay in
// sight, and only the open tab's view exists.
TabFrame {
    id: view

    required property OpenProfile profile
    property string openTab: "profile"

    signal closeClicked
    signal photoClicked(photo: var)
    signal peopleClicked(areLikers: bool)
    signal grabbed // the user begins to drag the panel by its header
    signal dragged(by: point)

    isKnown: profile.isKnown
    isLoading: profile.isLoading
    errorText: profile.errorText
    onRetry: profile.reload()

    TabPages {
        id: pages

        anchors.fill: parent
        anchors.topMargin: header.leastHeight
        headerHeight: header.fullHeight - header.leastHeight
        barHeight: bar.height
        page: ({photos: photos, info: info, profile: details})[view.openTab]
    }
    ProfileViewHeader {
        id: header

        width: parent.width
        hidden: pages.hidden
        profile: view.profile
        onCloseClicked: view.closeClicked()
        onPeopleClicked: areLikers => view.peopleClicked(areLikers)

        DragHandler {
            target: null
            cursorShape: Qt.ClosedHandCursor
            onActiveChanged: if (active) view.grabbed()
            onActiveTranslationChanged: if (active) view.dragged(Qt.point(activeTranslation.x, activeTranslation.y))
        }
    }
    ProfileViewTabBar {
        id: bar

        y: header.height
        width: parent.width
        isPremium: view.profile.isPremium
        current: view.openTab
        isRaised: pages.hidden >= pages.headerHeight
        onChosen: tab => view.openTab = tab
    }
    IconButton {
        parent: view
        x: Tr.rightToLeft ? 8 : parent.width - width - 8
        y: 8
        visible: !view.isKnown
        icon.name: "close"
        text: Tr.t("common.close")
        onClicked: view.closeClicked()
    }
    Component {
        id: photos

        ProfilePhotoGrid { profile: view.profile; onPhotoClicked: photo => view.photoClicked(photo) }
    }
    Component { id: info; ProfileFieldCardsPage { cards: view.profile.cards } }
    Component { id: details; ProfileDetailsTab { profile: view.profile } }
}
