import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// A dialog with a coloured band, for invitations and notices that deserve a picture. `answered(false)` is its way out.
AppPopup {
    id: dialog

    property color accent: Theme.primaryColor
    property string icon
    property string title
    // In low windows, so that the buttons can be seen without scrolling.
    property bool compact: parent ? parent.height < 640 : false
    readonly property bool tight: parent ? parent.height < 540 : false
    property bool leaving: false // it fades out, and what it shows shall not change any more
    default property alias body: column.data
    readonly property real sideGap: parent && parent.width > 480 ? 48 : 20

    width: Math.min(maximumWidth, parent ? parent.width - 2 * sideGap : maximumWidth)
    height: Math.min(implicitHeight, parent ? parent.height - (tight ? 16 : 48) : implicitHeight)
    noticeEdge: !parent ? -1 : parent.height - y - height >= NoticePlace.room ? 0 : parent.height - y

    onAboutToHide: leaving = true

    background: TintedBackdrop {
        color: dialog.accent
        radius: 24

        SoftShadow { anchors.fill: parent; radius: 24; blur: 32; drop: 10; color: "#4D000000" }
    }

    contentItem: Item {
        implicitHeight: header.height + column.height
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        GradientDialogHeader {
            id: header

            width: parent.width
            height: dialog.tight ? 60 : implicitHeight
            radius: 24
            colors: [dialog.accent, Theme.blend(dialog.accent, "#000000", 0.22)]
            icon: dialog.icon
            compact: dialog.compact
            onCloseClicked: dialog.answered(false)
        }
        Flickable {
            anchors.fill: parent
            anchors.topMargin: header.height
            contentHeight: column.height
            boundsBehavior: Flickable.StopAtBounds
            clip: contentHeight > height
            T.ScrollBar.vertical: AppScrollBar {}

            Column {
                id: column

                x: 24
                width: parent.width - 48
                topPadding: dialog.tight ? 12 : 20
                bottomPadding: 12
                spacing: dialog.tight ? 8 : 14

                AppText {
                    width: parent.width
                    text: dialog.title
                    look: Theme.headlineSmall
                    font.pixelSize: 21
                    font.weight: Font.Bold
                    horizontalAlignment: Text.AlignHCenter
                }
            }
        }
    }
}
