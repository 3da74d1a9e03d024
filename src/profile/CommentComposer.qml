import QtQuick
import Tavu.Profile
import Tavu.Ui

// The field in which the user comments on a photo.
Rectangle {
    id: composer

    required property PhotoComments comments
    readonly property bool hasDraft: entry.text.trim() !== "" && entry.text.trim() !== comments.textBeingSent

    implicitHeight: quick.height + entry.height + 20
    color: Theme.themeSchemeColor
    radius: 20

    // Covers the upper corners, which must not be round.
    Rectangle { width: parent.width; height: 20; color: parent.color }
    Rectangle { width: parent.width; height: 1; color: Theme.themedBorderColor }
    Row {
        id: quick

        anchors.horizontalCenter: parent.horizontalCenter
        y: 6
        height: 36

        Repeater {
            model: ["❤️", "👍", "😍", "🔥", "💯", "👏", "🎉", "✨"]

            Pressable {
                id: emoji

                required property string modelData

                width: 42
                height: 36
                costsNothing: true
                text: modelData
                onClicked: {
                    entry.field.insert(entry.field.cursorPosition, modelData)
                    entry.field.forceActiveFocus()
                }

                contentItem: Item { Picture { anchors.centerIn: parent; width: 22; height: 22; emoji: emoji.modelData } }
                background: Rectangle { radius: emoji.radius; color: Theme.tint(Theme.themeTextColor, emoji.hovered ? 0.08 : 0) }
            }
        }
    }
    MessageField {
        id: entry

        anchors.left: parent.left
        anchors.leftMargin: 12
        anchors.right: button.left
        anchors.rightMargin: 8
        y: quick.y + quick.height + 4
        maximumLines: 3
        placeholder: Tr.t("profile.view.comment_placeholder")
        onSubmitted: composer.comments.write(text)

        TextLimit { id: limit; field: entry; longest: composer.comments.longest }
    }
    Pressable {
        id: button

        anchors.right: parent.right
        anchors.rightMargin: 12
        anchors.bottom: entry.bottom
        implicitWidth: 44
        implicitHeight: 44
        radius: 22
        enabled: !composer.comments.isSending && !limit.isExceeded
        text: Tr.t("chat.input.send")
        onClicked: composer.comments.write(entry.text)

        background: GradientBox { radius: 22; colors: button.enabled ? [ProfileColors.accent, ProfileColors.secondary] : ["#9E9E9E", "#757575"] }
        contentItem: Item {
            AppIcon { anchors.centerIn: parent; visible: !composer.comments.isSending; icon: "send"; size: 22; color: "#FFFFFF" }
            BusyIndicator { anchors.centerIn: parent; width: 20; height: 20; visible: composer.comments.isSending; color: "#FFFFFF" }
        }
        AppToolTip { control: button; text: button.text }
    }
    Connections {
        target: composer.comments

        function onWritten(text: string) {
            const begin = entry.text.indexOf(text) // what is blank before it isn't sent
            if (entry.text.slice(0, begin).trim() === "")
                entry.forget(entry.text.slice(0, begin) + text)
        }
    }
}
