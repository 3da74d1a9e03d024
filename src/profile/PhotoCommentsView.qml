import QtQuick
import QtQuick.Templates as T
import Tavu.Profile
import Tavu.Ui

// One photo, its comments, and the field for the user's own comment.
Item {
    id: view

    required property var photo // a ProfileGalleryImage
    required property PhotoComments comments
    required property real tallest // the greatest height that the photo may take
    readonly property alias hasDraft: composer.hasDraft

    signal backClicked

    Component.onCompleted: {
        comments.reload()
        back.forceActiveFocus()
    }

    Rectangle { anchors.fill: parent; radius: 20; color: Theme.themePageBackgroundColor }
    Item {
        id: header

        width: parent.width
        height: 56

        IconButton {
            id: back

            anchors.left: parent.left
            anchors.leftMargin: 8
            anchors.verticalCenter: parent.verticalCenter
            icon.name: "arrow-back"
            text: Tr.t("common.back")
            onClicked: view.backClicked()
        }
        AppText {
            anchors.left: back.right
            anchors.leftMargin: 8
            anchors.right: number.left
            anchors.rightMargin: 8
            anchors.verticalCenter: parent.verticalCenter
            text: Tr.t("profile.view.comments_title")
            look: Theme.titleMedium
            maximumLineCount: 1
        }
        Chip {
            id: number

            anchors.right: parent.right
            anchors.rightMargin: 16
            anchors.verticalCenter: parent.verticalCenter
            icon: "comment"
            text: view.comments.rows.count
            accent: ProfileColors.ink
        }
        Rectangle { anchors.bottom: parent.bottom; width: parent.width; height: 1; color: Theme.themedBorderColor }
    }
    ListView {
        id: list

        anchors.top: header.bottom
        anchors.bottom: composer.top
        width: parent.width
        model: view.comments.rows
        clip: true
        spacing: 10
        cacheBuffer: 200
        boundsBehavior: Flickable.StopAtBounds
        pixelAligned: true
        keyNavigationEnabled: false
        T.ScrollBar.vertical: AppScrollBar {}

        header: Column {
            width: list.width
            topPadding: 12
            bottomPadding: 12
            spacing: 12

            ZoomedPhoto { x: 20; width: parent.width - 40; height: view.tallest; address: view.photo.address }
            AppText {
                x: 20
                width: parent.width - 40
                visible: text !== ""
                text: view.photo.caption
                horizontalAlignment: Text.AlignHCenter
            }
            ProfileSectionTitle { x: 20; width: parent.width - 40; text: Tr.t("profile.view.comments_title") }
            StatePanel {
                width: parent.width
                visible: view.comments.rows.count === 0
                loading: view.comments.isLoading
                icon: hasAction ? "error-outline" : "chat-bubble-outline"
                text: loading ? "" : hasAction ? view.comments.errorText : Tr.t("profile.view.no_comments")
                hasAction: view.comments.errorText !== ""
                onAction: view.comments.reload()
            }
        }
        footer: Item { height: 16 }
        delegate: CommentRow {
            required property int index

            anchors.horizontalCenter: parent?.horizontalCenter
            width: list.width - 40
            onEraseClicked: view.comments.rows.choose(index, "")
        }
    }
    CommentComposer {
        id: composer

        anchors.bottom: parent.bottom
        width: parent.width
        height: visible ? implicitHeight : 0
        visible: view.comments.mayWrite
        comments: view.comments
    }
    Connections {
        target: view.comments
        function onWritten() { list.positionViewAtEnd() }
    }
}
