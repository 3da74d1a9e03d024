import QtQuick
import QtQuick.Layouts
import Tavu.Ui

// Asks where the photo comes from. Its result is the source. Agreed: it asks although there is only one.
AppDialog {
    id: dialog

    surfaceColor: Theme.isDarkTheme ? "#2D2D2D" : Theme.themeSchemeColor
    icon: "photo"
    iconColor: Theme.primaryColor
    title: Tr.t("chat.photo.choose_source")

    SheetEntry {
        Layout.fillWidth: true
        focus: true
        icon.name: "photo-library"
        text: Tr.t("chat.photo.from_gallery")
        hint: Tr.t("chat.photo.from_gallery_subtitle")
        onClicked: dialog.answered("gallery")
    }

    buttons: AppButton {
        kind: AppButton.Plain
        color: Theme.secondaryTextColor
        text: Tr.t("chat.photo.cancel")
        onClicked: dialog.close()
    }
}
