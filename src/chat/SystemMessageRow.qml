import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.Ui

// What the room itself tells: who comes and goes, greetings, the staff's decisions.
Item {
    id: row

    required property chatMessage message
    required property roomTheme look
    readonly property string kind: message.systemMessageType
    readonly property bool isWelcome: kind === "welcome"
    readonly property var darkColors: ({
        join: ["#4CAF50", "#81C784"],
        leave: ["#FF7043", "#FFAB91"],
        admin_alert: ["#E53935", "#EF9A9A"],
        welcome: ["#42A5F5", "#90CAF9"]
    })[kind] ?? ["#FFA726", "#FFCC80"]
    readonly property color lightColor: kind === "join" ? look.joinMessageColor
                                                        : isWelcome ? look.welcomeMessageColor : look.alertMessageColor

    implicitHeight: box.implicitHeight

    NoticeBox {
        id: box

        message: row.message.text
        look: row.look
        accent: Theme.isDarkTheme ? row.darkColors[0] : row.lightColor

        contentItem: AppText {
            text: row.isWelcome ? RowTexts.welcomeText(row.message.text) : RowTexts.systemText(row.message.text)
            textFormat: row.isWelcome ? Text.RichText : Text.StyledText
            font.pixelSize: 18
            font.weight: row.isWelcome ? Font.Bold : Font.Normal
            lineHeight: 1
            lineHeightMode: Text.ProportionalHeight
            color: Theme.isDarkTheme ? row.darkColors[1] : Theme.tint(row.lightColor, 0.9)
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
