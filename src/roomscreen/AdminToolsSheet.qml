import QtQuick
import Tavu.Ui

// What the room's staff can start. Answers the tool's id.
BottomSheet {
    id: sheet

    required property var tools // each {id, text, icon, color}

    AppText {
        width: parent.width
        text: Tr.t("room.admin_tools.title")
        look: Theme.titleMedium
    }
    Repeater {
        model: sheet.tools

        SheetEntry {
            required property var modelData

            icon.name: modelData.icon
            text: modelData.text
            color: modelData.color
            onClicked: sheet.answered(modelData.id)
        }
    }
}
