import QtQuick
import Tavu.Ui

// Asks where the new picture comes from. Its result is the source; so far there is only one.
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
