import QtQuick
import Tavu.Activities
import Tavu.Ui

// One option with its share of the votes. It is a button while the poll runs, and a row in its results.
Pressable {
    id: tile

    required property pollOptionView option
    property string mark // the icon that tells whether the option is chosen
    property bool isShareShown: true
    property bool isHighlighted: false
    property real grown: 1 // how much of the bar is shown during its animation, from 0 to 1
    readonly property color ink: Theme.isDarkTheme ? Theme.blend(option.color, "#FFFFFF", 0.45) : option.color

    implicitHeight: column.height + 24
    text: option.text
    shrink: 0.99
    ringGap: -2
    Accessible.description: isShareShown ? [percent.text, badge.text].join(Tr.t("common.list_separator")) : ""

    background: Rectangle {
        radius: tile.radius
        color: tile.isHighlighted ? Theme.tint(tile.option.color, Theme.isDarkTheme ? 0.22 : 0.1)
                                  : Theme.tint(Theme.themeTextColor, tile.enabled && tile.hovered ? 0.08 : 0.04)
        border.width: tile.isHighlighted ? 1.5 : 1
        border.color: tile.isHighlighted ? tile.ink : Theme.tint(Theme.themeTextColor, 0.12)
    }

    Column {
        id: column

        x: 12
        y: 12
        width: tile.width - 24
        spacing: 8

        Item {
            width: parent.width
            height: Math.max(24, words.height)

            AppIcon {
                id: icon

                anchors.left: parent.left
                anchors.verticalCenter: parent.verticalCenter
                width: tile.mark === "" ? 0 : size
                icon: tile.mark
                size: 22
                color: tile.option.isChosen ? tile.ink : Theme.secondaryTextColor
            }
            AppText {
                id: words

                anchors.left: icon.right
                anchors.leftMargin: tile.mark === "" ? 0 : 10
                anchors.right: figures.left
                anchors.rightMargin: tile.isShareShown ? 10 : 0
                anchors.verticalCenter: parent.verticalCenter
                text: tile.option.text
                look: Theme.bodyLarge
                font.weight: tile.isHighlighted ? Font.Bold : Font.Normal
            }
            Row {
                id: figures

                anchors.right: parent.right
                anchors.verticalCenter: parent.verticalCenter
                width: tile.isShareShown ? implicitWidth : 0
                visible: tile.isShareShown
                spacing: 8

                AppText {
                    id: percent

                    anchors.verticalCenter: parent.verticalCenter
                    // The tiny addition is needed as 0.29 * 100 gives a little less than 29.
                    text: Math.floor(tile.option.share * 100 * tile.grown + 1e-9) + "%"
                    look: Theme.titleSmall
                    color: tile.ink
                }
                Chip {
                    id: badge

                    anchors.verticalCenter: parent.verticalCenter
                    accent: tile.option.color
                    icon: "how-to-vote"
                    text: tile.option.votes
                }
            }
        }
        Rectangle {
            width: parent.width
            height: 6
            visible: tile.isShareShown
            radius: 3
            color: Theme.tint(Theme.themeTextColor, 0.1)

            Rectangle {
                // A property of its own: the width also changes when the tile is removed.
                property real share: tile.option.share

                anchors.left: parent.left
                width: parent.width * share * tile.grown
                height: parent.height
                radius: 3
                color: tile.ink
                Behavior on share { NumberAnimation { duration: 250; easing.type: Easing.OutCubic } }
            }
        }
        AppText {
            width: parent.width
            visible: tile.isShareShown && text !== ""
            text: tile.option.voters.join(Tr.t("common.list_separator"))
            look: Theme.bodySmall
            maximumLineCount: 2
        }
    }
}
