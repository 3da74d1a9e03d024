import QtQuick
import Tavu.Ui

// Offers to copy a text of the conversation with the assistant.
BottomSheet {
    id: sheet

    Pressable {
        id: copy

        anchors.horizontalCenter: parent.horizontalCenter
        focus: true
        radius: 14
        text: Tr.t("ai.copy_tooltip")
        onClicked: sheet.answered(true)

        contentItem: TintedIconTile { accent: "#2196F3"; icon: "content-copy"; highlighted: copy.hovered; side: 50; radius: 14 }

        AppToolTip { control: copy; text: copy.text }
    }
}
