import QtQuick
import Tavu.Ui

// One record, and what can be done with it. Answers the id of the chosen entry.
BottomSheet {
    id: sheet

    required property cardContent card
    required property var entries // as EntryMenu shows them, with a `hint` where one is wanted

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
