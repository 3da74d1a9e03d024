import QtQuick
import Tavu.Ui

// What the right mouse button offers in a field: `TextFieldMenu { field: area }`
Connections {
    id: handler

    required property Item field // a TextInput or TextEdit

    property ChatKeys pictures // only for fields into which pictures can be pasted, too
    property bool hasPicture: false

    target: field.Pointer
    function onMenuAsked(at) {
        field.forceActiveFocus()
        hasPicture = pictures?.hasPicture() ?? false
        loader.active = true
        loader.item["at"] = at
        loader.item.open()
    }

    readonly property Loader loader: Loader {
        parent: handler.field
        active: false
        sourceComponent: AppMenu {
            property point at
            readonly property real lowerEdge: handler.field.mapToItem(null, 0, at.y).y + height + margins

            parent: handler.field
            x: at.x
            // Near the window's lower edge it opens above the line, and leaves in sight what is written there.
            y: lowerEdge > handler.field.Window.height ? at.y - height - handler.field["font"].pixelSize : at.y
            onClosed: handler.field.forceActiveFocus()

            AppMenuItem {
                icon.name: "content-cut"
                text: Tr.t("chat.context_menu.cut")
                enabled: handler.field["selectedText"] !== ""
                onTriggered: handler.field["cut"]()
            }
            AppMenuItem {
                icon.name: "content-copy"
                text: Tr.t("chat.context_menu.copy")
                enabled: handler.field["selectedText"] !== ""
                onTriggered: handler.field["copy"]()
            }
            AppMenuItem {
                icon.name: "content-paste"
                text: Tr.t("chat.context_menu.paste")
                enabled: handler.field["canPaste"] || handler.hasPicture
                onTriggered: handler.hasPicture ? handler.pictures.picturePasted() : handler.field["paste"]()
            }
            AppMenuItem {
                icon.name: "select-all"
                text: Tr.t("chat.context_menu.select_all")
                enabled: handler.field["length"] > 0
                onTriggered: handler.field["selectAll"]()
            }
        }
    }
}
