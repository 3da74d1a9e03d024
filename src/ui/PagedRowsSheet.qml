import QtQuick
import Tavu.Ui

// A title, how many there are, and a list that comes in pages. Each time it opens it begins at the first page.
AppPopup {
    id: sheet

    required property PagedRows rows
    required property Component row // with `required property var entry`
    property string title
    property string hint
    property string emptyIcon: "inbox"
    property string emptyText

    maximumWidth: 560
    height: parent ? Math.max(320, 0.72 * parent.height) : 400
    onAboutToShow: rows.reload()

    background: Rectangle {
        radius: 20
        color: sheet.surfaceColor

        SoftShadow { anchors.fill: parent; radius: 20; blur: 28; drop: 10; color: "#4D000000" }
    }

    contentItem: Item {
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        Row {
            id: header

            x: Tr.rightToLeft ? parent.width - width - 20 : 20
            height: 56
            spacing: 10

            AppText { anchors.verticalCenter: parent.verticalCenter; text: sheet.title; look: Theme.titleMedium }
            Chip {
                anchors.verticalCenter: parent.verticalCenter
                visible: sheet.rows.total > 0
                text: Tr.t("gifts.showcase.gift_log_count", {n: sheet.rows.total})
                accent: "#7C3AED"
            }
        }
        IconButton {
            anchors.right: parent.right
            anchors.rightMargin: 8
            y: 8
            icon.name: "close"
            text: Tr.t("common.close")
            onClicked: sheet.close()
        }
        AppText {
            id: hint

            x: 20
            y: 52
            width: parent.width - 40
            visible: text !== ""
            text: sheet.hint
            look: Theme.bodySmall
        }
        Loader {
            anchors.fill: parent
            anchors.topMargin: hint.visible ? hint.y + hint.height + 8 : 56
            active: sheet.visible
            sourceComponent: PagedRowsView {
                rows: sheet.rows
                delegate: sheet.row
                bottomMargin: 16
                emptyIcon: sheet.emptyIcon
                emptyText: sheet.emptyText
            }
        }
    }
}
