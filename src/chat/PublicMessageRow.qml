import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.Services
import Tavu.Ui

// An announcement of the room's staff, or of the service's.
Item {
    id: row

    required property chatMessage message
    required property roomTheme look
    readonly property bool isBroadcast: message.systemMessageType === "admin_broadcast"
    readonly property string title: RowTexts.announcementTitle(message.text)
    readonly property string body: RowTexts.announcementBody(message)
    readonly property bool hasPicture: message.imageUrl !== ""
    readonly property var colors: { // accent, title, body, and a broadcast's ground
        if (isBroadcast)
            return Theme.isDarkTheme ? ["#EF4444", "#FECACA", "#FCA5A5", "#3D1F1F"]
                                     : ["#DC2626", "#DC2626", "#B91C1C", "#FEF2F2"]
        const accent = look.welcomeMessageColor
        return Theme.isDarkTheme ? ["#42A5F5", "#BBDEFB", "#90CAF9"]
                                 : [accent, accent, Theme.tint(accent, 0.9)]
    }

    implicitHeight: box.implicitHeight

    NoticeBox {
        id: box

        message: row.message.text
        look: row.look
        accent: row.colors[0]
        fill: row.isBroadcast ? row.colors[3] : box.ground

        contentItem: Column {
            spacing: 6

            Row {
                anchors.left: parent.left
                spacing: 4
                visible: row.title !== ""

                AppIcon {
                    anchors.verticalCenter: parent.verticalCenter
                    icon: "campaign"
                    size: 18
                    color: row.colors[1]
                }
                AppText {
                    width: Math.min(Math.ceil(implicitWidth), box.availableWidth - 22)
                    text: row.title
                    font.pixelSize: ChatSettings.fontSize * 0.85
                    font.weight: Font.Bold
                    color: row.colors[1]
                }
            }
            Loader {
                anchors.horizontalCenter: parent.horizontalCenter
                active: row.hasPicture
                visible: active
                sourceComponent: ChatPicture {
                    address: row.message.imageUrl
                    isSticker: row.message.isSticker
                    stickerButton: Qt.RightButton
                    largest: Qt.size(box.availableWidth, 200)
                }
            }
            Loader {
                anchors.horizontalCenter: parent.horizontalCenter
                active: row.body !== ""
                visible: active
                sourceComponent: CollapsibleMessageText {
                    text: row.body
                    maximumWidth: box.availableWidth
                    color: row.colors[2]
                    weight: ChatSettings.boldText ? Font.Bold : Font.Medium
                    alignment: Qt.AlignHCenter
                    largeEmoji: !row.hasPicture
                }
            }
        }
    }
}
