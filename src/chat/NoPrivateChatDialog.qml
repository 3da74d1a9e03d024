import Tavu.Ui

// Tells why the user can't write to somebody privately.
ConfirmDialog {
    endsWriting: true // he may have begun the private text already
    icon: "block"
    iconColor: Theme.warningColor
    title: Tr.t("error.user_no_private_title")
    cancelText: ""
}
