import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.Ui

// What the room itself tells: who comes and goes, greetings, the staff's decisions.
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
        isAside: row.kind === "join" || row.kind === "leave" || row.kind === "gap" || row.kind === "unsigned" // the talk goes on around it

        contentItem: AppText {
            text: row.isWelcome ? RowTexts.welcomeText(row.message.text) : RowTexts.systemText(row.message.text)
            textFormat: row.isWelcome ? Text.RichText : Text.StyledText
            font.pixelSize: 18
            font.weight: row.isWelcome ? Font.Bold : Font.Normal
            lineHeight: 1
            lineHeightMode: Text.ProportionalHeight
            color: box.colors.text
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
