pragma Singleton
import QtQuick

// The places for the cards of rooms and countries. A wide window has several columns, in which each card is at
// least 500 wide.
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

    // The space before a card in its cell. All cells are equally wide.
    function inset(width: real, index: int): real {
        const column = index % columns(width)
        return margin + column * (cardWidth(width) + gap) - column * Math.floor(width / columns(width))
    }

    // The margin at both sides of the bars above the cards, which are never wider than 800.
    function side(width: real): real {
        return Math.max(margin, Math.floor((width - 800) / 2))
    }
}
