import Tavu.Ui

// Opens the sheet with what can be sent besides texts.
ComposerButton {
    icon.name: "add"
    text: Tr.t("chat.input.more")
}
