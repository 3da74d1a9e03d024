import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Ui

// The base of all dialogs: a title, a column of contents that scrolls when the window is low, a row of buttons.
//
//     AppDialog {
//         title: Tr.t("rooms.leave.title")
//         AppText { text: ...; Layout.fillWidth: true }
//         buttons: [AppButton { text: ...; onClicked: dialog.answered(true) }]
//     }
AppPopup {
    id: dialog

    property string title
    property string icon // before the title
    property color iconColor: Theme.dangerColor
    property bool hasCloseButton: false // after the title, where no other button leads out
    default property alias body: column.data
    property alias buttons: buttonRow.data

    padding: 24
    bottomPadding: 20

    background: Rectangle {
        color: dialog.surfaceColor
        radius: 20
        border.width: Theme.isDarkTheme ? 1 : 0
        border.color: "#14FFFFFF"

        SoftShadow { anchors.fill: parent; radius: 20; blur: 32; drop: 10; color: "#4D000000" }
    }

    contentItem: ColumnLayout {
        spacing: 16
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        RowLayout {
            Layout.fillWidth: true
            visible: dialog.title !== ""
            spacing: 10

            AppIcon {
                visible: dialog.icon !== ""
                icon: dialog.icon
                size: 24
                color: dialog.iconColor
            }
            AppText {
                Layout.fillWidth: true
                text: dialog.title
                look: Theme.titleLarge
            }
            IconButton {
                visible: dialog.hasCloseButton
                enabled: dialog.dismissible
                icon.name: "close"
                text: Tr.t("common.cancel")
                color: Theme.secondaryTextColor
                onClicked: dialog.askToLeave()
            }
        }
        Flickable {
            id: flickable

            Layout.fillWidth: true
            Layout.fillHeight: true
            implicitHeight: column.implicitHeight
            visible: column.children.length > 0
            contentHeight: column.implicitHeight
            boundsBehavior: Flickable.StopAtBounds
            clip: contentHeight > height
            T.ScrollBar.vertical: EdgeScrollBar { popup: dialog; list: flickable }

            ColumnLayout {
                id: column

                width: flickable.width
                spacing: 12
            }
        }
        RowLayout {
            id: buttonRow

            Layout.alignment: Qt.AlignRight
            visible: implicitWidth > 0
            spacing: 8
        }
    }
}
