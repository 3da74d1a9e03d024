pragma Singleton
import QtQuick

// The colours of gifts, supporters and coins, the same in every theme.
QtObject {
    readonly property color gold: "#C9A96E" // coins, and what is chosen
    readonly property color large: "#E91E63"
    readonly property color small: "#7C3AED"

    // The colours of the supporters' tiers; the first tier is the highest. The service names somebody's tier, else
    // it follows from his rank.
    readonly property var tiers: ["#FFD700", "#78909C", "#CD7F32", "#A78BFA", "#26A69A"]

    function tierOf(rank: int): int { return rank >= 1 && rank <= 3 ? rank : rank <= 10 ? 4 : 5 }
}
