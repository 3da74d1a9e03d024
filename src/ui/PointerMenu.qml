import QtQuick
import Tavu.Ui

// A menu that opens at the pointer. Opened by Dialogs.showMenu.
EntryMenu {
    id: menu

    required property point at

    signal answered(var id)

    x: at.x - (Tr.rightToLeft ? width : 0)
    y: at.y
    onChosen: id => answered(id)
}
