import QtQuick

// Where a layer over the room's content lies (Openers::offerLayer); the layer's parent, and it tells what lies below.
Loader {
    property Item content // what is below: the messages, or the people
    property bool isOverChat
    property real topMargin // taken by the room's own banner
    property real composerHeight // at the lower edge, where people go on writing and speaking

    // Who goes back closes what lies on top first. A layer with something to close has a `back()` that tells whether it did.
    function back(): bool { return item?.["back"]?.() ?? false }
}
