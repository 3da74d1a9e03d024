import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// Tells what a control does when the pointer rests on it, or the keyboard is on it.
Loader {
    id: loader

    required property T.Control control
    property string text
    readonly property bool pointedAt: control.hovered || control.visualFocus
    readonly property bool pressed: (control as T.AbstractButton)?.pressed ?? false
    property bool used: false // after a press the tip stays away: it would cover what the press has opened
    readonly property bool wanted: text !== "" && pointedAt && !used

    onPressedChanged: if (pressed) used = true
    onPointedAtChanged: if (!pointedAt) used = false
    onWantedChanged: if (wanted) active = true
    active: false
    sourceComponent: T.ToolTip {
        id: tip

        parent: loader.control
        x: (loader.control.width - width) / 2
        y: loader.control.height + 6
        margins: 8
        padding: 8
        horizontalPadding: 12
        implicitWidth: Math.min(280, implicitContentWidth + leftPadding + rightPadding)
        implicitHeight: implicitContentHeight + topPadding + bottomPadding
        delay: 500
        visible: loader.wanted
        text: loader.text
        closePolicy: T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutsideParent

        enter: Transition { NumberAnimation { property: "opacity"; from: 0; to: 1; duration: 120 } }
        exit: Transition { NumberAnimation { property: "opacity"; to: 0; duration: 80 } }

        contentItem: AppText {
            text: tip.text
            look: Theme.labelMedium
            color: "#FFFFFF"
            horizontalAlignment: Text.AlignHCenter
        }
        background: Rectangle {
            color: "#E6323232"
            radius: 8
        }
    }
}
