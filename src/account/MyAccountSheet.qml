import QtQuick
import Tavu.Ui

BottomSheet {
    id: sheet

    surfaceColor: Theme.themeForegroundColor

    SheetEntry {
        icon.name: "manage-accounts"
        text: Tr.t("login.menu.my_account")
        onClicked: sheet.answered("open")
    }
    SheetEntry {
        icon.name: "logout"
        color: Theme.dangerColor
        text: Tr.t("login.auth.logout_button")
        onClicked: sheet.answered("sign_out")
    }
    Rectangle {
        width: parent.width
        height: 1
        color: Theme.themedBorderColor
    }
    SheetEntry {
        icon.name: "delete-forever"
        color: Theme.isDarkTheme ? "#EF9A9A" : "#B71C1C"
        text: Tr.t("login.auth.delete_account")
        hint: Tr.t("login.auth.delete_account_warning")
        onClicked: sheet.answered("delete")
    }
}
