import QtQuick
import Tavu.Ui

// A menu where it was asked for. Opened by Dialogs.showMenu.
EntryMenu {
    id: menu

    required property point at

    signal answered(var id)

    x: at.x - (Tr.rightToLeft ? width : 0)
    y: at.y
    onChosen: id => answered(id)
}
