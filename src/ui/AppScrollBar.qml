import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// Almost invisible while nothing moves. For a Flickable or a list: `T.ScrollBar.vertical: AppScrollBar {}`
T.ScrollBar {
    id: bar

    property color ink: Theme.themeTextColor // the colour of texts on the ground below
    property bool isSlim: false // where there is little room beside the contents
    readonly property real thickness: (isSlim ? 6 : 14) + (hovered || pressed ? 2 : 0)
    readonly property real length: orientation === Qt.Vertical ? height : width

    implicitWidth: isSlim ? 12 : 22
    implicitHeight: 22
    minimumSize: length > 0 ? Math.min(1, 48 / length) : 0
    horizontalPadding: isSlim ? 2 : orientation === Qt.Vertical ? 3 : 4
    verticalPadding: orientation === Qt.Vertical ? 4 : 3
    hoverEnabled: true
    visible: policy !== T.ScrollBar.AlwaysOff && size < 0.99 // not when only parts of a pixel are hidden
    opacity: active ? 1 : 0.4
    Behavior on opacity { NumberAnimation { duration: 200 } }

    contentItem: Item {
        Rectangle {
            anchors.centerIn: parent
            width: bar.orientation === Qt.Vertical ? bar.thickness : parent.width
            height: bar.orientation === Qt.Vertical ? parent.height : bar.thickness
            radius: 8
            color: Theme.tint(bar.ink, bar.pressed ? 0.4 : bar.hovered ? 0.3 : 0.18)
            Behavior on color { ColorAnimation { duration: 120 } }
        }
    }
}
