import QtQuick
import Tavu.Ui

ConfirmDialog {
    surfaceColor: Theme.themeForegroundColor
    title: Tr.t("login.auth.logout_title")
    text: Tr.t("login.auth.logout_confirm")
    cancelText: Tr.t("login.auth.cancel")
    confirmText: Tr.t("login.auth.logout_action")
    danger: true
}
