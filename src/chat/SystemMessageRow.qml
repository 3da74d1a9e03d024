import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.Ui

// A line of the room itself: people who come and go, greetings, decisions of the staff.
Item {
    id: row

    required property chatMessage message
    required property roomTheme look
    readonly property bool isWelcome: kind === "welcome"
    readonly property string kind: message.systemMessageType

    implicitHeight: box.implicitHeight

    NoticeBox {
        id: box

        message: row.message
        look: row.look
        // Minor lines have a narrow box and leave the conversation in front.
        isAside: row.kind === "join" || row.kind === "leave" || row.kind === "gap" || row.kind === "unsigned"

        contentItem: AppText {
            text: row.isWelcome ? RowTexts.welcomeText(row.message.text) : RowTexts.systemText(row.message.text)
            textFormat: row.isWelcome ? Text.RichText : Text.StyledText
            font.pixelSize: 18 // Agreed: whatever size the user has chosen for the chat
            font.weight: row.isWelcome ? Font.Bold : Font.Normal
            lineHeight: 1
            lineHeightMode: Text.ProportionalHeight
            color: box.colors.text
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
