import QtQuick
import Tavu.Ui

// The tools of the room's staff. Its result is the id of the chosen tool.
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
