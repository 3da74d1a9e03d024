import QtQuick
import QtQuick.Layouts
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
    property real maximumWidth: 420
    default property alias body: column.data
    property alias buttons: buttonRow.data

    x: parent ? Math.round((parent.width - width) / 2) : 0
    y: parent ? Math.round((parent.height - height) / 2) : 0
    width: Math.min(maximumWidth, parent ? parent.width - 32 : maximumWidth)
    height: Math.min(implicitHeight, parent ? parent.height - 32 : implicitHeight)
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    padding: 24
    bottomPadding: 20

    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: 150 }
        NumberAnimation { property: "scale"; from: 0.92; to: 1; duration: 180; easing.type: Easing.OutCubic }
    }
    exit: Transition {
        NumberAnimation { property: "opacity"; to: 0; duration: 120 }
    }

    background: Rectangle {
        color: Theme.themeSchemeColor
        radius: 20
    }

    contentItem: ColumnLayout {
        spacing: 16
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        AppText {
            Layout.fillWidth: true
            visible: text !== ""
            text: dialog.title
            look: Theme.titleLarge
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

            ColumnLayout {
                id: column

                width: flickable.width
                spacing: 12
            }
        }
        RowLayout {
            id: buttonRow

            Layout.alignment: Qt.AlignRight
            visible: children.length > 0
            spacing: 8
        }
    }
}
