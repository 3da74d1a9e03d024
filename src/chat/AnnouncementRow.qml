import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.Services
import Tavu.Ui

// A row with an announcement of the room's staff.
Item {
    id: row

    required property chatMessage message
    required property roomTheme look
    readonly property bool hasPicture: message.imageUrl !== ""

    implicitHeight: box.implicitHeight

    NoticeBox {
        id: box

        message: row.message
        look: row.look

        contentItem: Column {
            spacing: 6

            Row {
                anchors.left: parent.left
                spacing: 4
                visible: row.message.senderLabel !== ""

                AppIcon {
                    anchors.verticalCenter: parent.verticalCenter
                    icon: "campaign"
                    size: 18
                    color: box.colors.title
                }
                AppText {
                    width: Math.min(Math.ceil(implicitWidth), box.availableWidth - 22)
                    text: row.message.senderLabel
                    font.pixelSize: UserSettings.fontSize * 0.85
                    font.weight: Font.Bold
                    color: box.colors.title
                }
            }
            Loader {
                anchors.horizontalCenter: parent.horizontalCenter
                active: row.hasPicture
                visible: active
                sourceComponent: ChatPicture {
                    address: row.message.imageUrl
                    isSticker: row.message.isSticker
                    Pointer.onMenuAsked: MessageActions.showPicture(address)
                    largest: Qt.size(box.availableWidth, 200)
                }
            }
            Loader {
                anchors.horizontalCenter: parent.horizontalCenter
                active: row.message.text !== ""
                visible: active
                sourceComponent: CollapsibleMessageText {
                    text: row.message.text
                    maximumWidth: box.availableWidth
                    color: box.colors.text
                    weight: UserSettings.boldText ? Font.Bold : Font.Medium
                    alignment: Qt.AlignHCenter
                    largeEmoji: !row.hasPicture
                }
            }
        }
    }
}
