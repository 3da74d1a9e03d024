import QtQuick
import Tavu.Ui

// The menu for a message. Its result is the number of the chosen action, counted from the quick actions on.
BottomSheet {
    id: sheet

    required property var quickActions // each {icon, color, text}
    required property var actions

    Row {
        anchors.horizontalCenter: parent.horizontalCenter
        bottomPadding: 8
        spacing: Math.min(36, (parent.width - sheet.quickActions.length * 50) / sheet.quickActions.length)

        Repeater {
            model: sheet.quickActions

            Pressable {
                id: button

                required property int index
                required property var modelData

                text: modelData.text
                radius: 14
                focus: index === 0
                onClicked: sheet.answered(index)

                contentItem: TintedIconTile {
                    accent: button.modelData.color
                    icon: button.modelData.icon
                    highlighted: Theme.isDarkTheme !== button.hovered
                    side: 50
                    iconSize: 22
                    radius: 14
                }

                AppToolTip { control: button; text: button.text }
            }
        }
    }
    Column {
        width: parent.width

        Repeater {
            model: sheet.actions

            Pressable {
                id: entry

                required property int index
                required property var modelData

                width: parent?.width ?? 0
                text: modelData.text
                horizontalPadding: 8
                verticalPadding: 9
                shrink: 0.99
                onClicked: sheet.answered(sheet.quickActions.length + index)

                contentItem: Item {
                    implicitHeight: 34

                    TintedIconTile {
                        id: mark

                        anchors.left: parent.left
                        accent: entry.modelData.color
                        icon: entry.modelData.icon
                        highlighted: Theme.isDarkTheme
                        side: 34
                    }
                    AppText {
                        anchors.left: mark.right
                        anchors.leftMargin: 14
                        anchors.right: chevron.left
                        anchors.verticalCenter: parent.verticalCenter
                        text: entry.text
                        font.pixelSize: 15
                        font.weight: Font.Bold
                        maximumLineCount: 1
                    }
                    AppIcon {
                        id: chevron

                        anchors.right: parent.right
                        anchors.verticalCenter: parent.verticalCenter
                        icon: "chevron-right"
                        size: 20
                        color: Theme.tint(entry.modelData.color, 0.3)
                    }
                }
                background: Rectangle {
                    radius: Theme.radius
                    color: Theme.tint(entry.modelData.color, entry.down ? 0.12 : entry.hovered ? 0.06 : 0)

                    Rectangle { width: parent.width; height: 1; color: Theme.themedBorderColor }
                }
            }
        }
    }
}
