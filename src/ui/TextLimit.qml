import QtQuick

// Takes back what was typed or pasted beyond a limit, and nothing that stands after it.
Connections {
    required property TextEdit field
    required property int longest // in characters

    function keepShort() {
        const excess = Array.from(field.text).length - longest
        const caret = field.cursorPosition
        if (excess > 0)
            field.remove(Array.from(field.text.slice(0, caret)).slice(0, -excess).join("").length, caret)
    }

    target: field

    function onTextChanged() { Qt.callLater(keepShort) } // the caret follows the text only now
}
