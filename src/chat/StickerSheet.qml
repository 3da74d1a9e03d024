import QtQuick
import Tavu.Ui

// The menu for a sticker: one of the user's own, or one that somebody has sent.
BottomSheet {
    id: sheet

    required property bool own

    SheetEntry {
        visible: sheet.own
        focus: visible
        icon.name: "send"
        color: Theme.primaryColor
        text: Tr.t("chat.sticker_menu.send")
        onClicked: sheet.answered("send")
    }
    SheetEntry {
        visible: sheet.own
        icon.name: "delete"
        color: Theme.dangerTextColor
        text: Tr.t("chat.sticker_menu.delete")
        onClicked: sheet.answered("delete")
    }
    SheetEntry {
        visible: !sheet.own
        focus: visible
        icon.name: "save-alt"
        text: Tr.t("msg.sticker.save")
        onClicked: sheet.answered("save")
    }
}
