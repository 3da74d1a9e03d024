import QtQuick
import Tavu.Ui

// Shown in the middle of a list or page that has no content: says why, and offers a way to go on.
Item {
    id: panel

    property bool loading: false
    property string icon: "inbox"
    property string title
    property string text
    property string actionText: Tr.t("common.retry")
    property string actionIcon: "refresh"
    property color color: Theme.secondaryGrey
    property bool hasAction: false

    signal action

    implicitWidth: 320
    implicitHeight: column.implicitHeight + 48

    Column {
        id: column

        anchors.centerIn: parent
        width: Math.min(parent.width - 48, 360)
        spacing: 8

        Item {
            width: parent.width
            height: 72

            BusyIndicator {
                anchors.centerIn: parent
                visible: panel.loading
            }
            AppIcon {
                anchors.centerIn: parent
                visible: !panel.loading
                icon: panel.icon
                size: 64
                color: panel.color
            }
        }
        AppText {
            width: parent.width
            visible: text !== ""
            text: panel.title
            look: Theme.titleMedium
            horizontalAlignment: Text.AlignHCenter
        }
        AppText {
            width: parent.width
            visible: text !== ""
            text: panel.text
            color: Theme.secondaryTextColor
            horizontalAlignment: Text.AlignHCenter
        }
        Item {
            width: parent.width
            height: button.height + 12
            visible: panel.hasAction && !panel.loading

            AppButton {
                id: button

                anchors.horizontalCenter: parent.horizontalCenter
                anchors.bottom: parent.bottom
                kind: AppButton.Outlined
                icon.name: panel.actionIcon
                text: panel.actionText
                onClicked: panel.action()
            }
        }
    }
}
