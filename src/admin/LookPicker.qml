import QtQuick
import QtQuick.Templates as T
import Tavu.Room
import Tavu.Ui

// The looks that the room can have, side by side.
ListView {
    id: list

    required property var looks // each a roomTheme
    required property int chosen

    signal picked(id: int)

    implicitHeight: looks.length * 108 - 4 > width ? 146 : 124 // with the scroll bar, if there is one
    orientation: ListView.Horizontal
    spacing: 8
    leftMargin: 2
    rightMargin: 2
    clip: true
    boundsBehavior: Flickable.StopAtBounds
    keyNavigationEnabled: false // the list's own highlight would hide which look has the keyboard
    model: looks
    T.ScrollBar.horizontal: AppScrollBar {}
    onLooksChanged: Qt.callLater(showChosen)
    Component.onCompleted: Qt.callLater(showChosen)

    function showChosen() {
        positionViewAtIndex(looks.findIndex(look => look.id === chosen), ListView.Center)
    }

    delegate: Pressable {
        id: tile

        required property int index
        required property roomTheme modelData
        readonly property bool isChosen: modelData.id === list.chosen

        anchors.top: parent?.top
        anchors.topMargin: 2
        width: 100
        height: 120
        text: modelData.name
        ringGap: -2
        Accessible.role: Accessible.RadioButton
        Accessible.checked: isChosen
        onClicked: list.picked(modelData.id)
        onActiveFocusChanged: {
            if (activeFocus)
                list.positionViewAtIndex(index, ListView.Contain)
        }

        background: Rectangle {
            radius: Theme.radius
            color: tile.modelData.appBarColor

            SoftShadow {
                anchors.fill: parent
                visible: tile.isChosen
                radius: Theme.radius
                blur: 8
                drop: 2
                color: Theme.tint(tile.modelData.primaryColor, 0.3)
            }
            Picture {
                anchors.fill: parent
                asset: "background/" + tile.modelData.backgroundImage
                radius: Theme.radius
            }
            GradientBox {
                id: strip

                anchors.bottom: parent.bottom
                width: parent.width
                height: 30
                rotation: 180 // the corners are round at the bottom only
                flatBottom: true
                radius: Theme.radius
                colors: [Theme.tint(tile.modelData.appBarColor, 0.9)]
            }
            AppText {
                anchors.centerIn: strip
                width: strip.width - 8
                text: tile.text
                font.pixelSize: 12
                font.weight: Font.Bold
                color: Theme.textOn(tile.modelData.appBarColor)
                horizontalAlignment: Text.AlignHCenter
                maximumLineCount: 1
            }
            Rectangle {
                anchors.fill: parent
                radius: Theme.radius
                color: "transparent"
                border.width: tile.isChosen ? 3 : 1
                border.color: tile.isChosen ? tile.modelData.primaryColor : Theme.themedBorderColor
            }
            Rectangle {
                anchors.right: parent.right
                anchors.top: parent.top
                anchors.margins: 6
                width: 22
                height: 22
                radius: 11
                visible: tile.isChosen
                color: tile.modelData.primaryColor

                AppIcon { anchors.centerIn: parent; icon: "check"; size: 14; color: Theme.textOn(parent.color) }
            }
        }
    }
}
