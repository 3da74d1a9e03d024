import Tavu.Ui

ConfirmDialog {
    title: Tr.t("room.disconnect.title")
    text: Tr.t("room.disconnect.confirm")
    cancelText: Tr.t("room.disconnect.cancel")
    confirmText: Tr.t("room.disconnect.exit")
    danger: true
}
