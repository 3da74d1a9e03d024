import QtQuick
import QtQuick.Templates as T
import Tavu.Admin
import Tavu.Ui

DashboardFrame {
    id: view

    required property RoomInfo tab

    section: view.tab

    Flickable {
        id: list

        anchors.fill: parent
        contentHeight: column.height
        clip: true
        boundsBehavior: Flickable.DragOverBounds
        T.ScrollBar.vertical: AppScrollBar {}

        Column {
            id: column

            x: 20
            width: parent.width - 40
            topPadding: 4
            bottomPadding: 16
            spacing: 12

            Repeater {
                model: view.tab.facts

                IconCard {
                    id: card

                    required property var modelData

                    width: column.width
                    icon: modelData.icon
                    accent: modelData.color.valid ? modelData.color : Theme.primaryColor

                    AppText {
                        width: parent.width
                        text: card.modelData.label
                        look: Theme.bodySmall
                        color: Theme.secondaryTextColor
                    }
                    AppText { width: parent.width; text: card.modelData.value; look: Theme.titleMedium }
                    Rectangle {
                        width: parent.width
                        height: 6
                        radius: 4
                        visible: card.modelData.share !== undefined
                        color: Theme.themedBorderColor

                        Rectangle {
                            anchors.left: parent.left
                            width: parent.width * (card.modelData.share ?? 0)
                            height: parent.height
                            radius: 4
                            color: card.modelData.shareColor ?? "transparent"
                        }
                    }

                    end: Chip {
                        visible: text !== ""
                        width: visible ? implicitWidth : 0
                        text: card.modelData.badge ?? ""
                        accent: card.modelData.badgeColor ?? "transparent"
                    }
                }
            }
        }
    }
    PullToRefresh {
        flickable: list
        onRefresh: view.tab.reload()
    }
}
