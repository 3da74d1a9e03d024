pragma Singleton
import QtQuick

// What gifts are told by, in every theme.
QtObject {
    readonly property color gold: "#C9A96E" // coins, and what is chosen
    readonly property color large: "#E91E63"
    readonly property color small: "#7C3AED"

    // Who gives much belongs to a tier, from 1 on. The service may say so, else his rank does.
    readonly property var tiers: ["#FFD700", "#78909C", "#CD7F32", "#A78BFA", "#26A69A"]

    function tierOf(rank: int): int { return rank >= 1 && rank <= 3 ? rank : rank <= 10 ? 4 : 5 }
}
