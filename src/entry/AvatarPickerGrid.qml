import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// The avatars, four in a row. The grid is as high as its rows, but never higher than `maximumHeight`; then it scrolls.
GridView {
    id: grid

    required property list<string> avatars
    required property string selected
    property real tileSize: 58
    property real maximumHeight: 520
    property color accentColor: Theme.primaryColor

    signal picked(string avatar)

    readonly property int gap: 8

    implicitWidth: 4 * cellWidth
    implicitHeight: Math.min(Math.ceil(count / 4) * cellHeight, maximumHeight)
    cellWidth: tileSize + gap
    cellHeight: tileSize + gap
    interactive: contentHeight > height
    boundsBehavior: Flickable.StopAtBounds
    clip: interactive
    model: avatars
    T.ScrollBar.vertical: AppScrollBar { // beside the avatars
        parent: grid.parent
        x: Tr.rightToLeft ? grid.x - width - 4 : grid.x + grid.width + 4
        y: grid.y
        height: grid.height
    }

    delegate: Item {
        id: cell

        required property string modelData
        readonly property bool isSelected: modelData === grid.selected

        width: grid.cellWidth
        height: grid.cellHeight

        Pressable {
            anchors.centerIn: parent
            width: grid.tileSize
            height: grid.tileSize
            radius: 12
            onClicked: grid.picked(cell.modelData)

            AvatarImage {
                anchors.centerIn: parent
                source: cell.modelData
                size: grid.tileSize - 2 * frame.border.width
                radius: 10
            }
            Rectangle {
                id: frame

                anchors.fill: parent
                color: "transparent"
                radius: 12
                border.width: cell.isSelected ? 3 : 1
                border.color: cell.isSelected ? grid.accentColor : Theme.themedBorderColor
            }
        }
    }
}
