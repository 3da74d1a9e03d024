import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// What dialogs and sheets have in common: it answers once, and Esc or a tap on the barrier dismisses it.
T.Popup {
    id: popup

    property bool dismissible: true

    signal answered(var value)

    modal: true
    focus: true
    margins: 16
    closePolicy: dismissible ? T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside : T.Popup.NoAutoClose

    T.Overlay.modal: Rectangle {
        color: Theme.barrierColor
        Behavior on opacity { NumberAnimation { duration: 150 } }
    }
}
