import QtQuick
import QtQuick.Templates as T
import Tavu.Profile
import Tavu.Ui

// The member's details on large cards, of which one is in sight at a time. The user turns them sideways.
Flickable {
    id: page

    required property var cards // see ProfileFacts.h

    contentHeight: 320
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: AppScrollBar {}

    ListView {
        id: pager

        y: 12
        width: page.width
        height: 264
        model: page.cards
        orientation: ListView.Horizontal
        snapMode: ListView.SnapOneItem
        highlightRangeMode: ListView.StrictlyEnforceRange
        preferredHighlightBegin: 0
        preferredHighlightEnd: width
        highlightMoveDuration: 280
        boundsBehavior: Flickable.StopAtBounds
        keyNavigationEnabled: false // the keyboard works on the dots below instead

        delegate: Item {
            id: card

            required property var modelData
            readonly property color ink: modelData.hasDarkText ? "#616161" : "#FFFFFF"

            width: pager.width
            height: pager.height

            GradientBox {
                x: 20
                width: parent.width - 40
                height: parent.height - 12
                radius: 24
                colors: card.modelData.colors.length ? card.modelData.colors : [ProfileColors.accent, ProfileColors.secondary]

                SoftShadow { anchors.fill: parent; z: -1; radius: 24; blur: 14; drop: 5; color: Theme.tint(parent.colors[0], 0.35) }
                Column {
                    anchors.centerIn: parent
                    width: parent.width - 32
                    spacing: 10

                    AppIcon { anchors.horizontalCenter: parent.horizontalCenter; icon: card.modelData.icon; size: 56; color: card.ink }
                    AppText {
                        width: parent.width
                        text: card.modelData.title
                        look: Theme.bodyLarge
                        color: card.modelData.hasDarkText ? card.ink : "#B3FFFFFF"
                        horizontalAlignment: Text.AlignHCenter
                    }
                    AppText {
                        width: parent.width
                        text: card.modelData.value
                        font.pixelSize: 24
                        font.weight: Font.Bold
                        color: card.modelData.hasDarkText ? "#212121" : "#FFFFFF"
                        horizontalAlignment: Text.AlignHCenter
                        maximumLineCount: 4
                    }
                }
            }
        }
    }
    Row {
        anchors.horizontalCenter: parent.horizontalCenter
        y: pager.y + pager.height + 4

        Repeater {
            model: page.cards

            Pressable {
                id: dot

                required property int index
                required property var modelData
                readonly property bool isCurrent: pager.currentIndex === index
                property real length: isCurrent ? 22 : 8
                Behavior on length { NumberAnimation { duration: 250 } }

                implicitWidth: length + 8
                implicitHeight: 24
                ringGap: -2
                text: modelData.title
                onClicked: pager.currentIndex = index

                contentItem: Item {
                    Rectangle {
                        anchors.centerIn: parent
                        width: dot.length
                        height: 8
                        radius: 4
                        color: dot.isCurrent ? ProfileColors.ink : Theme.secondaryGrey
                        Behavior on color { ColorAnimation { duration: 250 } }
                    }
                }
            }
        }
    }
}
