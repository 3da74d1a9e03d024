import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// The text stands at the reading side, the switch at the other.
T.Switch {
    id: control

    property color accent: Theme.primaryColor

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Math.max(44, implicitContentHeight + topPadding + bottomPadding)
    padding: 8
    spacing: 12
    hoverEnabled: true

    indicator: Rectangle {
        x: control.mirrored ? control.leftPadding : control.width - width - control.rightPadding
        anchors.verticalCenter: parent ? parent.verticalCenter : undefined
        width: 44
        height: 24
        radius: 12
        color: control.checked ? control.accent : "transparent"
        border.width: control.checked ? 0 : 2
        border.color: Theme.secondaryGrey
        Behavior on color { ColorAnimation { duration: 120 } }

        Rectangle {
            x: 4 + control.visualPosition * (parent.width - width - 8)
            y: 4
            width: 16
            height: 16
            radius: 8
            color: control.checked ? "#FFFFFF" : Theme.secondaryGrey
            Behavior on x { NumberAnimation { duration: 120 } }
        }
        FocusRing { control: control; radius: 16 }
    }

    contentItem: AppText {
        leftPadding: control.mirrored ? control.indicator.width + control.spacing : 0
        rightPadding: control.mirrored ? 0 : control.indicator.width + control.spacing
        text: control.text
        verticalAlignment: Text.AlignVCenter
    }
}
