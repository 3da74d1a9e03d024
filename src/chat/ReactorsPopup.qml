import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// The names of those who gave an emoji. It opens above the emoji, or below when there is no room.
T.Popup {
    id: reactors

    required property string emoji
    required property var names

    x: parent ? (parent.width - width) / 2 : 0
    y: -height - 6
    width: 160
    height: Math.min(implicitContentHeight + 20, 320)
    padding: 10
    margins: 8
    visible: names.length > 0
    closePolicy: T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside

    contentItem: ListView {
        id: people

        implicitHeight: contentHeight
        clip: contentHeight > height
        boundsBehavior: Flickable.StopAtBounds
        T.ScrollBar.vertical: EdgeScrollBar { popup: reactors; list: people; isSlim: true }
        model: reactors.names
        header: AppText {
            width: ListView.view.width
            bottomPadding: 6
            text: reactors.emoji + (reactors.names.length > 1 ? "  (" + reactors.names.length + ")" : "")
            font.pixelSize: 18
        }
        delegate: AppText {
            required property string modelData

            width: ListView.view.width
            text: modelData
            font.pixelSize: 13
            lineHeight: 24
            maximumLineCount: 1
        }
    }
    background: Rectangle {
        radius: 12
        color: Theme.themeForegroundColor
        border.color: Theme.themedBorderColor

        SoftShadow { anchors.fill: parent; blur: 16; drop: 4; color: "#40000000" }
    }
}
