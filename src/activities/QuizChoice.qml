import QtQuick
import Tavu.Ui

// Opens a menu of {id, text} and shows the chosen entry.
Pressable {
    id: field

    required property string label
    required property var choices
    required property string chosen
    readonly property string shown: choices.find(each => each.id === chosen)?.text ?? ""

    signal picked(id: string)

    implicitHeight: 52
    text: Tr.t("common.labelled", {label, value: shown})
    Accessible.role: Accessible.ComboBox
    onClicked: menu.toggle(field, 0, field.height + 4)
    background: Rectangle {
        radius: Theme.radius
        color: Theme.mutedSurfaceColor
        border.color: field.hovered || menu.visible ? "#FFA000" : Theme.themedBorderColor
    }

    Column {
        anchors.left: parent.left
        anchors.leftMargin: 14
        anchors.right: arrow.left
        anchors.verticalCenter: parent.verticalCenter

        AppText { width: parent.width; text: field.label; look: Theme.labelSmall; maximumLineCount: 1 }
        AppText { width: parent.width; text: field.shown; maximumLineCount: 1 }
    }
    AppIcon {
        id: arrow

        anchors.right: parent.right
        anchors.rightMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        icon: "arrow-drop-down"
        color: Theme.secondaryTextColor
    }
    EntryMenu {
        id: menu

        width: field.width
        entries: field.choices
        onChosen: id => field.picked(id)
    }
}
