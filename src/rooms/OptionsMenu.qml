import QtQuick
import QtQuick.Templates as T
import Tavu.Rooms
import Tavu.Ui

AppMenu {
    id: menu

    onAboutToShow: rows.model = HomeMenu.entries()

    Instantiator {
        id: rows

        model: []
        delegate: AppMenuItem {
            id: row

            required property var modelData
            readonly property bool isLine: modelData.door === ""

            implicitHeight: isLine ? 16 : Math.max(40, implicitContentHeight + topPadding + bottomPadding)
            enabled: !isLine

            text: modelData.text
            icon.name: modelData.icon
            danger: modelData.danger
            onTriggered: Openers.open(modelData.door)

            Rectangle {
                anchors.verticalCenter: parent.verticalCenter
                width: parent.width
                height: 1
                visible: row.isLine
                color: Theme.themedBorderColor
            }
        }
        onObjectAdded: (index, row) => menu.insertItem(index, row as T.MenuItem)
        onObjectRemoved: (index, row) => menu.removeItem(row as T.MenuItem)
    }
}
