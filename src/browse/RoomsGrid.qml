pragma Singleton
import QtQuick

// Where the cards of rooms and countries stand: beside each other where the window is wide, as many as can be read.
QtObject {
    readonly property real margin: 20
    readonly property real gap: 12

    function columns(width: real): int {
        return Math.max(1, Math.floor((width - 2 * margin + gap) / (500 + gap)))
    }

    function cardWidth(width: real): real {
        const count = columns(width)
        return Math.floor((width - 2 * margin - (count - 1) * gap) / count)
    }

    // The room before the card in its cell, which is a whole part of the width.
    function inset(width: real, index: int): real {
        const column = index % columns(width)
        return margin + column * (cardWidth(width) + gap) - column * Math.floor(width / columns(width))
    }

    // The room on both sides of what stands above them all, and is never wider than this.
    function side(width: real): real {
        return Math.max(margin, Math.floor((width - 800) / 2))
    }
}
