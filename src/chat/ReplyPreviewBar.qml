import QtQuick
import Tavu.Chat
import Tavu.Ui

// Above the message field: the message that the user is answering.
Item {
    id: bar

    readonly property var quote: Chat.outgoing.replyTarget

    implicitHeight: quote.isNone ? 0 : column.height + 16
    visible: !quote.isNone

    Rectangle {
        width: parent.width
        height: parent.height + radius
        radius: 8
        color: Theme.isDarkTheme ? "#3D3D3D" : "#EEEEEE"
    }
    Column {
        id: column

        anchors.left: parent.left
        anchors.leftMargin: 16
        anchors.right: close.left
        anchors.rightMargin: 8
        y: 8

        AppText {
            width: parent.width
            text: bar.quote.senderLabel
            font.pixelSize: 12
            font.weight: Font.Bold
            color: "#2196F3"
            maximumLineCount: 1
        }
        AppText {
            width: parent.width
            text: bar.quote.text || Tr.t("common.image")
            font.pixelSize: 12
            maximumLineCount: 4
        }
    }
    IconButton {
        id: close

        anchors.right: parent.right
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        icon.name: "close"
        iconSize: 18
        text: Tr.t("common.cancel")
        color: Theme.adaptiveGreyTextColor
        onClicked: Chat.outgoing.cancelReply()
    }
}
