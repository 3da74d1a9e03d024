import Tavu.Chat
import Tavu.Ui

ConfirmDialog {
    title: Tr.t("room.disconnect.title")
    text: Tr.t("room.disconnect.confirm")
          + (Chat.conversations.count > 0 ? "\n" + Tr.t("room.disconnect.private_chats") : "")
    cancelText: Tr.t("room.disconnect.cancel")
    confirmText: Tr.t("room.disconnect.exit")
    danger: true
}
