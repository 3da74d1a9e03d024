import QtQuick

// Removes what was typed or pasted beyond the limit. The text after the caret stays whole.
Connections {
    required property TextEdit field
    required property int longest // in characters

    function keepShort() {
        const excess = [...field.text].length - longest // Qt's Array.from() halves emoji, unlike other engines'
        const caret = field.cursorPosition
        if (excess > 0)
            field.remove([...field.text.slice(0, caret)].slice(0, -excess).join("").length, caret)
    }

    target: field

    function onTextChanged() { Qt.callLater(keepShort) } // later, as the caret isn't moved yet
}
