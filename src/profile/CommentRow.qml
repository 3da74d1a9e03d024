import QtQuick
import Tavu.Profile
import Tavu.Ui

// One comment on a photo.
Item {
    id: row

    required property var card // see PhotoComments::rows

    signal eraseClicked

    implicitHeight: bubble.height

    GradientBox {
        id: face

        readonly property color own: ProfileColors.ofPerson(row.card.color)

        anchors.left: parent.left
        width: 36
        height: 36
        radius: 18
        colors: [own, Theme.tint(own, 0.65)]

        AppText { anchors.centerIn: parent; text: row.card.initial; font.weight: Font.Bold; color: "#FFFFFF" }
    }
    Rectangle {
        id: bubble

        anchors.left: face.right
        anchors.leftMargin: 8
        anchors.right: parent.right
        height: Math.max(44, said.y + said.height + 10)
        radius: 14
        color: Theme.themeForegroundColor
        border.color: Theme.tint(ProfileColors.ink, 0.35)

        AppText {
            id: name

            anchors.left: parent.left
            anchors.leftMargin: 12
            y: 8
            width: Math.min(Math.ceil(implicitWidth), parent.width - 24 - time.implicitWidth - 8 - (erase.visible ? 32 : 0))
            text: row.card.name + (row.card.isPremium ? " ⭐" : "")
            font.weight: Font.Bold
            maximumLineCount: 1
        }
        AppText {
            id: time

            anchors.left: name.right
            anchors.leftMargin: 8
            anchors.baseline: name.baseline
            text: row.card.time
            look: Theme.labelSmall
        }
        IconButton {
            id: erase

            anchors.right: parent.right
            anchors.rightMargin: 4
            y: 2
            visible: row.card.mayDelete
            enabled: !row.card.isBeingDeleted
            iconSize: 18
            icon.name: row.card.isBeingDeleted ? "" : "delete-outline"
            text: Tr.t("profile.view.comment_delete")
            color: Theme.dangerTextColor
            onClicked: row.eraseClicked()

            BusyIndicator { anchors.centerIn: parent; width: 18; height: 18; visible: row.card.isBeingDeleted; color: Theme.dangerTextColor }
        }
        AppText {
            id: said

            anchors.left: parent.left
            anchors.leftMargin: 12
            y: 32
            width: parent.width - 24
            text: row.card.text
            font.pixelSize: row.card.isEmoji ? 32 : Theme.bodyMedium.size
        }
    }
}
