import QtQuick
import Tavu.Ui

// The heading above a tab's list: its title, and how many of its entries are loaded.
Item {
    id: heading

    required property string title
    required property string hint
    property int count: 0 // all entries that the list has
    property int shown: count // how many of them are loaded

    implicitHeight: words.height + 24

    Column {
        id: words

        anchors.left: parent.left
        anchors.leftMargin: 20
        anchors.right: chip.left
        anchors.rightMargin: 8
        y: 14

        AppText { width: parent.width; text: heading.title; look: Theme.titleMedium }
        AppText { width: parent.width; text: heading.hint; look: Theme.bodySmall }
        AppText {
            width: parent.width
            visible: heading.shown > 0 && heading.shown < heading.count
            text: Tr.t("gifts.showcase.gift_log_showing", {shown: heading.shown, total: heading.count})
            look: Theme.labelSmall
        }
    }
    Chip {
        id: chip

        anchors.right: parent.right
        anchors.rightMargin: 20
        y: 16
        visible: heading.count > 0
        text: Tr.t("gifts.showcase.gift_log_count", {n: heading.count})
        accent: "#7C3AED"
    }
}
