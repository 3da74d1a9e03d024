import QtQuick
import QtQuick.Layouts
import Tavu.Entry
import Tavu.Ui

// Asks the user for the name and avatar with which he wants to enter a room. Its result is the profile.
AppDialog {
    id: dialog

    required property PreJoinProfile profile
    readonly property color accentColor: profile.room.roomPremiumColor.valid
                                         ? Theme.distinct(profile.room.roomPremiumColor) : Theme.primaryColor
    readonly property color iconColor: // lighter in the dark theme, where it could not be seen
        Theme.isDarkTheme ? Theme.blend(accentColor, "#FFFFFF", 0.35) : accentColor

    function join() {
        const choice = profile.joinWithProfile()
        if (choice)
            answered(choice)
    }

    maximumWidth: 460
    background: Rectangle {
        color: dialog.surfaceColor
        radius: 20

        TintedBackdrop {
            anchors.fill: parent
            visible: !Theme.isDarkTheme
            color: dialog.accentColor
        }
    }
    onAboutToShow: profile.setOwner(dialog)
    Component.onCompleted: {
        joinButton.focus = profile.hasName
        nameField.focus = !profile.hasName
    }

    Connections {
        target: dialog.profile
        function onNameWanted() { nameField.forceActiveFocus() }
    }

    RoomEntryCard {
        Layout.fillWidth: true
        room: dialog.profile.room
    }
    RowLayout {
        Layout.fillWidth: true
        Layout.topMargin: 4
        spacing: 12
        // Agreed: this row, and the name in it, run from left to right in every language.
        LayoutMirroring.enabled: false
        LayoutMirroring.childrenInherit: true

        Pressable {
            implicitWidth: 48
            implicitHeight: 48
            radius: 12
            text: Tr.t("login.avatar.picker_title")
            onClicked: dialog.profile.openAvatarPicker()

            AvatarImage {
                anchors.centerIn: parent
                source: dialog.profile.avatar
                size: 44
                radius: 10
            }
            Rectangle {
                anchors.fill: parent
                color: "transparent"
                radius: 12
                border.width: 2
                border.color: dialog.accentColor
            }
            Rectangle {
                x: parent.width - 14
                y: parent.height - 14
                width: 20
                height: 20
                radius: 10
                color: dialog.accentColor
                border.width: 2
                border.color: Theme.themeSchemeColor

                AppIcon {
                    anchors.centerIn: parent
                    icon: "edit"
                    size: 11
                    color: "#FFFFFF"
                }
            }
        }
        AppTextField {
            id: nameField

            Layout.fillWidth: true
            rightPadding: 52
            placeholderText: Tr.t("login.profile.name_hint")
            longest: dialog.profile.longestName
            text: dialog.profile.name
            onTextEdited: {
                dialog.profile.name = text
                text = Qt.binding(() => dialog.profile.name) // typing has ended the binding above
            }
            onAccepted: dialog.join()

            IconButton {
                anchors.right: parent.right
                anchors.rightMargin: 4
                anchors.verticalCenter: parent.verticalCenter
                icon.name: "people"
                iconSize: 22
                color: dialog.profile.savedProfiles.length > 0 ? dialog.iconColor : Theme.adaptiveGreyTextColor
                text: Tr.t("login.profile.saved_names_tooltip")
                onClicked: dialog.profile.openSavedNamesDialog()
            }
        }
        IconButton {
            enabled: dialog.profile.hasName
            icon.name: "bookmark-add"
            color: dialog.iconColor
            text: Tr.t("login.profile.save_tooltip")
            onClicked: dialog.profile.saveProfileFromDialog()
        }
    }

    buttons: [
        AppButton {
            Layout.preferredWidth: (dialog.availableWidth - 8) / 3
            kind: AppButton.Outlined
            color: Theme.secondaryTextColor
            text: Tr.t("login.profile.cancel")
            onClicked: dialog.close()
        },
        AppButton {
            id: joinButton

            Layout.preferredWidth: (dialog.availableWidth - 8) * 2 / 3
            color: dialog.accentColor
            text: Tr.t("login.profile.join_room_button")
            onClicked: dialog.join()
        }
    ]

    NoticeBanner {
        parent: dialog.contentItem.parent
        x: 12
        y: Math.max(16 - height, 8 - dialog.y) // over the dialog's upper edge, so that it hides no contents
        z: 1
        width: parent.width - 24
        visible: text !== ""
        text: dialog.profile.notice
        // For information, success and a fault
        color: [Theme.primaryColor, Theme.successColor, "#EF6C00"][dialog.profile.noticeKind]
        onCloseClicked: dialog.profile.closeNotice()
    }
}
