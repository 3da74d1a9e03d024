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
            required property var modelData

            text: modelData.text
            icon.name: modelData.icon
            danger: modelData.danger
            onTriggered: Openers.open(modelData.door)
        }
        onObjectAdded: (index, row) => menu.insertItem(index, row as T.MenuItem)
        onObjectRemoved: (index, row) => menu.removeItem(row as T.MenuItem)
    }
}
