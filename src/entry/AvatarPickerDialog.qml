import QtQuick
import QtQuick.Layouts
import Tavu.Entry
import Tavu.Ui

// Lets the user choose an avatar, which is the dialog's result.
AppDialog {
    id: dialog

    required property PreJoinProfile profile

    maximumWidth: 360
    padding: 20

    RowLayout {
        Layout.fillWidth: true
        spacing: 4

        Item {
            Layout.preferredWidth: 40
            Layout.preferredHeight: 40

            IconButton {
                anchors.fill: parent
                visible: !dialog.profile.isRefreshing
                icon.name: "refresh"
                text: Tr.t("common.retry")
                onClicked: dialog.profile.refreshAvatars()
            }
            BusyIndicator {
                anchors.centerIn: parent
                width: 20
                height: 20
                visible: dialog.profile.isRefreshing
            }
        }
        AppText {
            Layout.fillWidth: true
            text: Tr.t("login.avatar.picker_title")
            look: Theme.titleMedium
            horizontalAlignment: Text.AlignHCenter
        }
        IconButton {
            icon.name: "close"
            text: Tr.t("common.close")
            onClicked: dialog.close()
        }
    }
    Loader {
        Layout.alignment: Qt.AlignHCenter
        Layout.minimumHeight: 120
        active: !dialog.profile.isRefreshing // recreates the grid, so that it shows the new pictures
        sourceComponent: AvatarPickerGrid {
            avatars: dialog.profile.avatars
            selected: dialog.profile.avatar
            // The window's margins and the rest of the dialog need 152.
            maximumHeight: Math.max(120, Math.min(520, (dialog.parent?.height ?? 0) - 152))
            onPicked: avatar => dialog.answered(avatar)
        }

        BusyIndicator {
            anchors.centerIn: parent
            visible: dialog.profile.isRefreshing
        }
    }
}
