import QtQuick
import Tavu.Ui

// Where the new picture comes from. Answers with the source; there is one so far.
BottomSheet {
    id: sheet

    AppText {
        width: parent.width
        text: Tr.t("profile.image.change_title")
        look: Theme.titleLarge
    }
    SheetEntry {
        focus: true
        icon.name: "photo-library"
        text: Tr.t("profile.image.from_gallery")
        hint: Tr.t("profile.image.existing_photo")
        onClicked: sheet.answered("gallery")
    }
}
