import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// What would open by itself, but waits until the user is free (Dialogs.waiting): a line for each, the latest first. They
// have a place of their own above the field, so that they cover nothing.
Flickable {
    id: cards

    readonly property real largest: (Window.height || 720) / 5 // further ones are there to scroll to

    height: Math.min(column.height, largest)
    contentHeight: column.height
    boundsBehavior: Flickable.StopAtBounds
    clip: true
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true
    T.ScrollBar.vertical: AppScrollBar {}

    Column {
        id: column

        width: cards.width
        enabled: !coming.running

        Repeater {
            model: Dialogs.waiting
            // One that has just come takes no click that was meant for what stood there.
            onItemAdded: coming.restart()

            Pressable {
                id: card

                required property var modelData

                width: column.width
                height: 40
                radius: 0
                ringGap: -2
                text: modelData.text
                onClicked: Dialogs.call(modelData.id)

                background: Rectangle {
                    color: Theme.blend(Theme.themeForegroundColor, Theme.primaryColor, card.down || card.hovered ? 0.2 : 0.1)

                    Rectangle { width: parent.width; height: 1; color: Theme.tint(Theme.primaryColor, 0.3) }
                }

                AppIcon {
                    id: mark

                    anchors.left: parent.left
                    anchors.leftMargin: 16
                    anchors.verticalCenter: parent.verticalCenter
                    icon: card.modelData.icon
                    size: 20
                    color: Theme.distinct(Theme.primaryColor)
                }
                AppText {
                    anchors.left: mark.right
                    anchors.leftMargin: 10
                    anchors.right: parent.right
                    anchors.rightMargin: 24
                    anchors.verticalCenter: parent.verticalCenter
                    text: card.text
                    font.weight: Font.Medium
                    maximumLineCount: 1
                }
            }
        }
    }
    Timer { id: coming; interval: 400 }
}
