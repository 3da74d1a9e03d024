import QtQuick
import QtQuick.Templates as T
import Tavu.Chat
import Tavu.Ui

// The user's own stickers. A click sends one; a long press or a right click opens its menu.
Item {
    id: view

    readonly property Stickers stickers: Chat.stickers
    readonly property bool hasStickers: stickers.state === Stickers.Ready && grid.count > 0

    onStickersChanged: stickers.loadMyStickers() // a new stay in a room has a new list
    Component.onCompleted: stickers.loadMyStickers()

    GridView {
        id: grid

        readonly property real gap: 6
        readonly property int columns: Math.max(1, Math.ceil((width + gap) / (80 + gap)))

        anchors.fill: parent
        // Margins of its own at the sides would move the stickers out of sight when it is mirrored.
        anchors.leftMargin: 8
        anchors.rightMargin: 8
        topMargin: 8
        bottomMargin: 8
        cellWidth: Math.floor(width / columns)
        cellHeight: cellWidth
        visible: view.hasStickers
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        model: view.stickers.list
        delegate: Item {
            id: place

            required property string display // the sticker's address

            width: grid.cellWidth
            height: grid.cellHeight

            Pressable {
                id: cell

                width: place.width - grid.gap
                height: width
                radius: 8
                ringGap: -2
                text: Tr.t("chat.sticker_menu.send")
                onClicked: view.stickers.sendSticker(place.display)
                onPressAndHold: view.stickers.openMenu(place.display)
                Pointer.onMenuAsked: at => view.stickers.openMenuAt(place.display, cell, at)

                contentItem: Picture {
                    id: picture

                    address: place.display
                    cover: false
                    radius: 8
                    moves: true
                    retries: 2

                    AppIcon {
                        anchors.centerIn: parent
                        visible: picture.status === Picture.Failed
                        icon: "broken-image"
                        color: Theme.isDarkTheme ? "#4DFFFFFF" : "#9E9E9E"
                    }
                }
                background: Rectangle {
                    radius: 8
                    color: Theme.tint(Theme.isDarkTheme ? "#FFFFFF" : "#000000",
                                      (Theme.isDarkTheme ? 0.08 : 0.06) + (cell.hovered ? 0.06 : 0))
                }
            }
        }
        T.ScrollBar.vertical: AppScrollBar {
            parent: view
            anchors.right: parent.right
            height: parent.height
        }
    }
    Pressable {
        x: 4
        y: 4
        visible: view.hasStickers
        padding: 4
        radius: 13
        text: Tr.t("chat.stickers.refresh")
        onClicked: view.stickers.refresh()

        contentItem: AppIcon { icon: "refresh"; size: 18; color: Theme.isDarkTheme ? "#FFFFFF" : "#424242" }
        background: Rectangle { radius: 13; color: Theme.isDarkTheme ? "#73000000" : "#B3FFFFFF" }
    }
    BusyIndicator {
        anchors.centerIn: parent
        visible: view.stickers.state === Stickers.Loading
    }
    Column {
        id: notice

        readonly property var why: {
            switch (view.stickers.state) {
            case Stickers.RegisteredOnly:
                return {icon: "lock", title: "chat.stickers.registered_only", text: "chat.stickers.registered_hint"}
            case Stickers.Failed:
                return {icon: "cloud-off", title: "chat.stickers.load_failed", text: "", again: true}
            default:
                return {icon: "sticky-note-2", title: "chat.stickers.empty_title", text: "chat.stickers.empty_subtitle", again: true}
            }
        }

        anchors.centerIn: parent
        width: Math.min(parent.width - 48, 360)
        visible: !view.hasStickers && view.stickers.state !== Stickers.Loading
        spacing: 6

        AppIcon {
            anchors.horizontalCenter: parent.horizontalCenter
            icon: notice.why.icon
            size: 48
            color: Theme.isDarkTheme ? "#8AFFFFFF" : "#9E9E9E"
        }
        AppText {
            width: parent.width
            text: Tr.t(notice.why.title)
            font.weight: Font.Bold
            color: Theme.isDarkTheme ? "#B3FFFFFF" : "#616161"
            horizontalAlignment: Text.AlignHCenter
        }
        AppText {
            width: parent.width
            visible: notice.why.text !== ""
            text: visible ? Tr.t(notice.why.text) : ""
            font.pixelSize: 12
            color: Theme.isDarkTheme ? "#8AFFFFFF" : "#757575"
            horizontalAlignment: Text.AlignHCenter
        }
        IconButton {
            anchors.horizontalCenter: parent.horizontalCenter
            visible: notice.why.again ?? false
            icon.name: "refresh"
            iconSize: 28
            color: Theme.primaryColor
            text: Tr.t("chat.stickers.refresh")
            onClicked: view.stickers.refresh()
        }
    }
}
