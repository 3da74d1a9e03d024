import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// A menu made from a list of entries. Each has `id`, `text` and `icon`, and may have `iconColor` and `danger`. One with
// an empty id is a line between the others.
AppMenu {
    id: entryMenu // `menu` is a property of its entries

    property alias entries: rows.model
    property color ink: Theme.themeTextColor

    signal chosen(string id)

    Instantiator {
        id: rows

        model: []
        delegate: AppMenuItem {
            id: row

            required property var modelData
            readonly property bool isLine: modelData.id === ""

            implicitHeight: isLine ? 16 : Math.max(40, implicitContentHeight + topPadding + bottomPadding)
            enabled: !isLine

            text: modelData.text
            icon.name: modelData.icon
            icon.color: modelData.iconColor ?? "transparent"
            danger: modelData.danger ?? false
            ink: entryMenu.ink
            onTriggered: entryMenu.chosen(modelData.id)

            Rectangle {
                anchors.verticalCenter: parent.verticalCenter
                width: parent.width
                height: 1
                visible: row.isLine
                color: Theme.themedBorderColor
            }
        }
        onObjectAdded: (index, row) => entryMenu.insertItem(index, row as T.MenuItem)
        onObjectRemoved: (index, row) => entryMenu.removeItem(row as T.MenuItem)
    }
}
