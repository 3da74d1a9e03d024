import QtQuick

// The place for a layer over the room's content (Openers::offerLayer). It is the layer's parent, and tells what is
// below.
Loader {
    property Item content // what is below: the messages, or the people
    property bool isOverChat // the public one
    property bool isOverConversation // a private one, or that with the assistant
    property real topMargin // taken by the room's own banner and by a conversation's head with its buttons
    property real composerHeight // at the lower edge, where people go on writing and speaking

    // Closes something on the layer when the user goes back. A layer that can do that has a `back()`, which tells
    // whether it did.
    function back(): bool { return item?.["back"]?.() ?? false }
}
