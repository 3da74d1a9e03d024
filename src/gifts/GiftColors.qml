pragma Singleton
import QtQuick

// What gifts are told by, in every theme.
QtObject {
    readonly property color gold: "#C9A96E" // coins, and what is chosen
    readonly property color large: "#E91E63"
    readonly property color small: "#7C3AED"
}
