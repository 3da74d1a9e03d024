import QtQuick
import Tavu.Room
import Tavu.Ui

// The message that another one answers.
Rectangle {
    id: box

    required property quotedMessage quote
    required property real maximumWidth

    implicitWidth: Math.min(maximumWidth, Math.ceil(Math.max(name.implicitWidth, text.implicitWidth)) + 18)
    implicitHeight: column.height + 12
    color: Theme.isDarkTheme ? "#14FFFFFF" : "#80E0E0E0"
    radius: 4

    Rectangle { width: 2; height: parent.height; color: "#2196F3" }
    Column {
        id: column

        x: 10
        y: 6
        width: parent.width - 18

        AppText {
            id: name

            width: parent.width
            text: box.quote.senderLabel
            font.pixelSize: 11
            font.weight: Font.Bold
            color: "#2196F3"
            wrapMode: Text.NoWrap
        }
        AppText {
            id: text

            width: parent.width
            text: box.quote.text || Tr.t("common.image")
            font.pixelSize: 11
            color: Theme.secondaryTextColor
            horizontalAlignment: undefined // aligns the text where its own language begins
            maximumLineCount: 4
        }
    }
}
