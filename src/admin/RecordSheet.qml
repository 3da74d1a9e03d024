import QtQuick
import Tavu.Ui

// Shows one record and what can be done with it. Its result is the id of the chosen entry.
BottomSheet {
    id: sheet

    required property cardContent card
    required property var entries // for EntryMenu; an entry may also have a `hint`

    Card {
        width: parent.width
        card: sheet.card
    }
    Repeater {
        model: sheet.entries

        SheetEntry {
            required property var modelData

            icon.name: modelData.icon
            text: modelData.text
            hint: modelData.hint ?? ""
            color: Theme.distinct(modelData.iconColor)
            onClicked: sheet.answered(modelData.id)
        }
    }
}
