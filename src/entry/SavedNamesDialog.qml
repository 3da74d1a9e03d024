import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Entry
import Tavu.Ui

// The user's saved names. Its result is {profile} when he has chosen one, and {profile, remove} when he wants to delete
// one.
AppDialog {
    id: dialog

    required property PreJoinProfile profile

    padding: 16

    RowLayout {
        Layout.fillWidth: true
        Layout.leftMargin: 8
        spacing: 12

        AppIcon {
            icon: "people"
            color: Theme.primaryColor
        }
        AppText {
            Layout.fillWidth: true
            text: Tr.t("login.profile.saved_names_title")
            look: Theme.titleMedium
        }
        IconButton {
            icon.name: "close"
            text: Tr.t("common.close")
            onClicked: dialog.close()
        }
    }
    ListView {
        id: list

        Layout.fillWidth: true
        // With its title and padding (72) the dialog takes 58 % of the window at most.
        implicitHeight: Math.min(contentHeight, (dialog.parent?.height ?? 0) * 0.58 - 72)
        model: dialog.profile.savedProfiles
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        T.ScrollBar.vertical: AppScrollBar {}

        delegate: Pressable {
            id: row

            required property savedProfile modelData
            required property int index
            readonly property bool isCurrent: modelData.name === dialog.profile.name

            width: list.width
            height: 64
            onClicked: dialog.answered({profile: modelData})

            background: Rectangle {
                radius: Theme.radius
                color: Theme.tint(Theme.primaryColor, row.hovered ? 0.08 : 0)

                Rectangle {
                    width: parent.width
                    height: 1
                    visible: row.index > 0
                    color: Theme.themedBorderColor
                }
            }
            contentItem: RowLayout {
                spacing: 12

                Rectangle {
                    Layout.leftMargin: 8
                    implicitWidth: 46
                    implicitHeight: 46
                    radius: 23
                    color: "transparent"
                    border.width: row.isCurrent ? 2 : 1
                    border.color: row.isCurrent ? Theme.primaryColor : Theme.themedBorderColor

                    AvatarImage {
                        anchors.centerIn: parent
                        source: row.modelData.avatar || dialog.profile.defaultAvatar
                        size: 40
                        radius: 20
                    }
                }
                AppText {
                    id: name

                    Layout.fillWidth: true
                    text: row.modelData.name
                    look: Theme.bodyLarge
                    color: row.isCurrent ? Theme.primaryColor : Theme.themeTextColor
                    font.weight: row.isCurrent ? Font.Bold : Font.Normal
                    maximumLineCount: 1
                }
                AppIcon {
                    visible: row.isCurrent
                    icon: "check"
                    color: Theme.primaryColor
                }
                IconButton {
                    Layout.rightMargin: 4
                    icon.name: "delete-outline"
                    iconSize: 22
                    color: Theme.dangerColor
                    text: Tr.t("login.profile.delete")
                    onClicked: dialog.answered({profile: row.modelData, remove: true})
                }
            }

            AppToolTip { control: row; text: name.truncated ? name.text : "" }
        }
    }
}
