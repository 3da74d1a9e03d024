import Tavu.Ui

ConfirmDialog {
    icon: "block"
    iconColor: Theme.warningColor
    title: Tr.t("error.user_no_private_title")
    text: Tr.t("error.user_no_private")
    cancelText: ""
}
