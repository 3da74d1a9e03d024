import QtQuick
import Tavu.Gifts
import Tavu.Ui

// One of the tabs that choose which gifts the picker shows.
Pressable {
    id: tab

    required property int filter
    readonly property bool isChosen: GiftPicker.filter === filter
    readonly property color ink: isChosen ? GiftColors.gold : hovered ? "#DDDDDD" : "#9E9E9E"

    implicitHeight: 40
    radius: 8
    ringGap: -2
    opacity: enabled ? 1 : 0.35
    Accessible.role: Accessible.PageTab
    onClicked: GiftPicker.filter = filter

    contentItem: Item {
        AppIcon {
            anchors.centerIn: parent
            visible: tab.icon.name !== ""
            icon: tab.icon.name
            size: 20
            color: tab.ink
        }
        AppText {
            anchors.fill: parent
            visible: tab.icon.name === ""
            text: tab.text
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
            font.weight: tab.isChosen ? Font.Bold : Font.Normal
            color: tab.ink
            maximumLineCount: 1
        }
        Rectangle {
            anchors.horizontalCenter: parent.horizontalCenter
            anchors.bottom: parent.bottom
            width: tab.isChosen ? 28 : 0
            height: 2
            radius: 1
            color: GiftColors.gold
            Behavior on width { NumberAnimation { duration: 200 } }
        }
    }

    AppToolTip { control: tab; text: tab.icon.name === "" ? "" : tab.text }
}
