import QtQuick

// The caret of a text of several lines. Qt draws none at the right end of an empty one while the keyboard writes from the
// right.
Rectangle {
    id: caret

    required property TextEdit field
    property bool isOn: true

    function show() {
        isOn = true
        if (beat.running)
            beat.restart()
    }

    width: 1
    color: field.color
    visible: field.cursorVisible && isOn
    onXChanged: show()
    onYChanged: show()

    Timer {
        id: beat

        interval: Math.max(1, Qt.styleHints["cursorFlashTime"] / 2)
        repeat: true
        running: caret.field.cursorVisible && Qt.styleHints["cursorFlashTime"] > 0
        onRunningChanged: caret.isOn = true
        onTriggered: caret.isOn = !caret.isOn
    }
}
