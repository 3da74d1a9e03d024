import QtQuick
import Tavu.Ui

// A text in the theme's font. It stands at the reading side, wraps, and ends in "…" where a height or a number
// of lines is set.
Text {
    property textStyle look: Theme.bodyMedium

    font.family: Theme.fontFamily
    font.pixelSize: look.size
    font.weight: look.weight
    color: look.color
    // Whole pixels, as the texts below would be blurred otherwise.
    lineHeight: Math.round(font.pixelSize * look.lineHeight)
    lineHeightMode: Text.FixedHeight
    textFormat: Text.PlainText
    horizontalAlignment: Text.AlignLeft
    wrapMode: maximumLineCount === 1 ? Text.NoWrap : Text.Wrap // Qt shows nothing of a line that it can't break
    elide: Text.ElideRight
}
