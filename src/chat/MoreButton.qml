import Tavu.Ui

// What can be sent besides texts.
ComposerButton {
    icon.name: "add"
    text: Tr.t("chat.input.more")
}
