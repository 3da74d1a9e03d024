import QtQuick
import Tavu.Ui

ConfirmDialog {
    surfaceColor: Theme.themeForegroundColor
    icon: "warning-amber"
    iconColor: "#C62828"
    title: Tr.t("login.auth.delete_account_title")
    text: Tr.t("login.auth.delete_account_warning")
    cancelText: Tr.t("login.auth.cancel")
    confirmText: Tr.t("login.auth.delete_account_confirm")
    confirmColor: "#C62828"
    danger: true
}
