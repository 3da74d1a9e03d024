import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// Slides up from the window's lower edge. It is as high as its contents.
AppPopup {
    id: sheet

    default property alias body: column.data

    maximumWidth: 560
    y: parent ? parent.height - height : 0
    width: Math.min(maximumWidth, parent ? parent.width : maximumWidth)
    height: Math.min(implicitHeight, parent ? parent.height - 48 : implicitHeight)
    margins: 0
    noticeEdge: height // notices are shown above the sheet
    padding: 20
    topPadding: 28

    enter: Transition {
        NumberAnimation {
            property: "y"
            from: sheet.parent ? sheet.parent.height : 0
            duration: 220
            easing.type: Easing.OutCubic
        }
    }
    exit: Transition {
        NumberAnimation {
            property: "y"
            to: sheet.parent ? sheet.parent.height : 0
            duration: 160
            easing.type: Easing.InCubic
        }
    }

    background: Item {
        clip: true

        Rectangle {
            width: parent.width
            height: parent.height + radius
            radius: 20
            color: sheet.surfaceColor
            border.color: "#14FFFFFF" // a dark sheet's edge on what is dimmed around it
        }
        Rectangle {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 10
            width: 40
            height: 4
            radius: 2
            color: Theme.secondaryGrey
        }
    }

    contentItem: Flickable {
        id: flickable

        implicitHeight: column.implicitHeight
        contentHeight: column.implicitHeight
        boundsBehavior: Flickable.StopAtBounds
        clip: contentHeight > height
        T.ScrollBar.vertical: EdgeScrollBar { popup: sheet; list: flickable }

        Column {
            id: column

            width: flickable.width
            spacing: 12
            LayoutMirroring.enabled: Tr.rightToLeft
            LayoutMirroring.childrenInherit: true
        }
    }
}
