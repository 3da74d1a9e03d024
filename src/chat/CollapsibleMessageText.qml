import QtQuick
import Tavu.Chat
import Tavu.Room
import Tavu.Services
import Tavu.Ui

// A message's text. Only the beginning of a long one is shown until the user opens it.
Column {
    id: column

    required property string text
    required property real maximumWidth
    property var names: [] // the names that an "@" in the text can mean
    property color color: Theme.themeTextColor
    property int weight: UserSettings.boldText ? Font.Bold : Font.Normal
    property int alignment: Qt.AlignRight
    property bool largeEmoji: true
    property bool expanded: false
    readonly property bool isLong: RowTexts.isLong(text)

    spacing: 4
    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true

    MessageText {
        anchors.right: column.alignment === Qt.AlignRight ? parent.right : undefined
        anchors.horizontalCenter: column.alignment === Qt.AlignRight ? undefined : parent.horizontalCenter
        text: column.text
        maximumWidth: column.maximumWidth
        maximumLines: column.isLong && !column.expanded ? 4 : 0
        alignment: column.alignment
        font.family: Theme.fontFamily
        font.pixelSize: UserSettings.fontSize
        font.weight: column.weight
        color: column.color
        linkColor: Theme.isDarkTheme ? "#40C4FF" : "#1976D2"
        clickableLinks: UserSettings.clickableLinks
        largeEmoji: column.largeEmoji
        ownName: RoomController.localUser.displayName
        knownNames: column.names
        onLinkActivated: link => MessageActions.openLink(link)
    }
    Loader {
        anchors.right: parent.right
        active: column.isLong
        sourceComponent: Pressable {
            onClicked: {
                Chat.feed.isAtEnd = false // keeps the list where it is, as the user reads on from here
                column.expanded = !column.expanded
            }

            contentItem: AppText {
                text: Tr.t(column.expanded ? "msg.expand.show_less" : "msg.expand.show_more")
                font.pixelSize: UserSettings.fontSize * 0.85
                font.weight: Font.DemiBold
                color: "#64B5F6"
            }
        }
    }
}
