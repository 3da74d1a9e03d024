import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// Anything that can be pressed: it shrinks a little under the finger, answers Space and Enter, and shows when the
// keyboard is on it. It is drawn by its children, or by `contentItem` and `background`.
T.AbstractButton {
    id: button

    property real shrink: 0.97
    property real radius: Theme.radius // the focus ring follows it
    property bool costsNothing: false // also when it is pressed once too often, so all presses count (Pointer.h)
    property alias ringGap: ring.gap // -2 keeps it inside, where a list would cut it off

    implicitWidth: Math.max(implicitBackgroundWidth, implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: Math.max(implicitBackgroundHeight, implicitContentHeight + topPadding + bottomPadding)
    focusPolicy: Qt.TabFocus // a click doesn't take the focus from a text field
    hoverEnabled: true
    scale: down ? shrink : 1
    Behavior on scale { NumberAnimation { duration: 100 } }
    Keys.onReturnPressed: event => event.isAutoRepeat || button.clicked()
    Keys.onEnterPressed: event => event.isAutoRepeat || button.clicked()

    FocusRing { id: ring; control: button; radius: button.radius + gap + border.width }
}
