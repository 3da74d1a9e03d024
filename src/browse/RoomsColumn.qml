pragma Singleton
import QtQuick

// The rooms stand in one column, also where the window is wide.
QtObject {
    // The room beside it, for a view of that width.
    function side(width: real): real {
        return Math.max(20, Math.floor((width - 800) / 2))
    }
}
