import QtQuick
import QtQuick.Templates as T
import Tavu.Chat
import Tavu.Ui

// Emoji by category or by name. Their names exist in English only, and so do the words in this panel.
Item {
    id: picker

    signal chosen(emoji: string)

    function choose(index: int) {
        const item = grid.itemAtIndex(index) as Picture
        if (item)
            chosen(item.emoji)
    }
    function indexAt(scene: point): int {
        const place = grid.contentItem.mapFromItem(null, scene.x, scene.y)
        return grid.indexAt(place.x, place.y)
    }

    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true
    Component.onCompleted: EmojiList.category = EmojiList.Smileys

    Row {
        id: categories

        width: parent.width

        Repeater {
            model: EmojiList.icons

            Pressable {
                id: button

                required property int index
                required property string modelData
                readonly property bool isSelected: EmojiList.category === index && EmojiList.search === ""

                width: categories.width / EmojiList.icons.length
                implicitHeight: 34
                shrink: 1
                radius: 8
                ringGap: -2
                onClicked: {
                    search.clear()
                    EmojiList.category = index
                }

                contentItem: Item {
                    AppIcon {
                        anchors.centerIn: parent
                        icon: button.modelData
                        size: 20
                        color: button.isSelected ? Theme.primaryColor : Theme.adaptiveGreyTextColor
                    }
                }
                background: Rectangle {
                    radius: 8
                    color: Theme.tint(Theme.primaryColor, button.isSelected ? 0.14 : button.hovered ? 0.07 : 0)
                }
            }
        }
    }
    GridView {
        id: grid

        readonly property int columns: Math.max(1, Math.floor(width / 42))

        anchors.top: categories.bottom
        anchors.bottom: search.top
        anchors.bottomMargin: 4
        x: 4
        width: parent.width - 24 // leaves room for the scroll bar
        cellWidth: width / columns
        cellHeight: 40
        clip: true
        activeFocusOnTab: true
        boundsBehavior: Flickable.StopAtBounds
        model: EmojiList
        // A plain picture, not a control: there can be hundreds of them in sight.
        delegate: Picture {
            required emoji
            required property string name

            width: 36
            height: 36
            Accessible.role: Accessible.Button
            Accessible.name: name
        }
        highlightMoveDuration: 0
        highlight: Item {
            Rectangle {
                width: 36
                height: 36
                radius: 8
                visible: grid.activeFocus
                color: Theme.tint(Theme.primaryColor, 0.25)
            }
        }
        Keys.onReturnPressed: picker.choose(currentIndex)
        Keys.onSpacePressed: picker.choose(currentIndex)
        T.ScrollBar.vertical: AppScrollBar {
            parent: picker
            anchors.right: parent.right
            y: grid.y
            height: grid.height
        }

        Rectangle {
            readonly property Item pointed: hover.hovered ? grid.itemAtIndex(picker.indexAt(hover.point.scenePosition)) : null

            x: pointed?.x ?? 0
            y: pointed?.y ?? 0
            z: -1
            width: 36
            height: 36
            radius: 8
            visible: pointed !== null
            color: Theme.tint(Theme.themeTextColor, 0.1)
        }
        HoverHandler { id: hover }
        TapHandler { onTapped: eventPoint => picker.choose(picker.indexAt(eventPoint.scenePosition)) }
    }
    AppText {
        anchors.centerIn: grid
        visible: grid.count === 0 && EmojiList.category === EmojiList.UsedLately && EmojiList.search === ""
        text: "No Recents"
        color: Theme.adaptiveGreyTextColor
    }
    T.TextField {
        id: search

        anchors.bottom: parent.bottom
        anchors.bottomMargin: 6
        x: 8
        width: parent.width - 16
        height: 32
        leftPadding: 34
        rightPadding: 12
        font.family: Theme.fontFamily
        font.pixelSize: 14
        color: Theme.themeTextColor
        selectionColor: Theme.tint(Theme.primaryColor, 0.35)
        selectedTextColor: color
        verticalAlignment: TextInput.AlignVCenter
        selectByMouse: true
        placeholderText: "Search"
        placeholderTextColor: Theme.adaptiveGreyTextColor
        Accessible.name: placeholderText
        background: Rectangle {
            radius: 16
            color: Theme.isDarkTheme ? "#1AFFFFFF" : "#FFFFFF"
            border.width: search.activeFocus ? 1 : 0
            border.color: Theme.primaryColor
        }
        onTextEdited: EmojiList.search = text
        // Accepts the key, which would otherwise send the message.
        Keys.onReturnPressed: if (EmojiList.search !== "") picker.choose(0)
        Keys.onEnterPressed: if (EmojiList.search !== "") picker.choose(0)

        AppIcon { x: 10; anchors.verticalCenter: parent.verticalCenter; icon: "search"; size: 18; color: Theme.adaptiveGreyTextColor }
        AppText {
            x: search.leftPadding
            anchors.verticalCenter: parent.verticalCenter
            visible: search.length === 0 && search.preeditText === ""
            text: search.placeholderText
            color: search.placeholderTextColor
        }
    }
}
