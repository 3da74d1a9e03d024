import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

T.MenuItem {
    id: item

    property bool danger: false
    property color ink: Theme.themeTextColor
    readonly property color color: !enabled ? Theme.disabledTextColor : danger ? Theme.dangerTextColor : ink

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: visible ? Math.max(40, implicitContentHeight + topPadding + bottomPadding) : 0
    horizontalPadding: 16
    verticalPadding: 8

    contentItem: Row {
        spacing: 12

        AppIcon {
            anchors.verticalCenter: parent.verticalCenter
            visible: icon !== ""
            icon: item.icon.name
            size: 20
            color: item.icon.color.a > 0 ? item.icon.color : item.color
        }
        AppText {
            anchors.verticalCenter: parent.verticalCenter
            text: item.text
            color: item.color
        }
    }
    background: Rectangle {
        anchors.fill: parent
        anchors.leftMargin: 6
        anchors.rightMargin: 6
        radius: 8
        color: Theme.tint(item.color, item.down ? 0.14 : item.highlighted ? 0.08 : 0)
    }
}
