import Tavu.Ui

ConfirmDialog {
    title: Tr.t("login.exit.title")
    text: Tr.t("login.exit.confirm")
    confirmText: Tr.t("login.exit.exit")
    danger: true
}
