import QtQuick
import Tavu.Ui

// Tells above a field by how much its text is too long. Nothing is cut, as the end would be lost without a word: whoever
// would send the text doesn't while it `isExceeded`.
Rectangle {
    id: limit

    required property Item field // with a `text`
    required property int longest // in characters
    readonly property int excess: [...field["text"]].length - longest // Qt's Array.from() halves emoji, unlike other engines'
    readonly property bool isExceeded: excess > 0

    parent: field
    anchors.right: parent?.right
    anchors.bottom: parent?.top
    anchors.bottomMargin: 4
    z: 1
    width: note.implicitWidth + 16
    height: note.implicitHeight + 4
    radius: height / 2
    visible: isExceeded
    color: Theme.dangerColor

    AppText {
        id: note

        anchors.centerIn: parent
        text: Tr.t("common.too_long", {count: limit.excess})
        look: Theme.bodySmall
        font.weight: Font.Bold
        color: Theme.textOn(limit.color)
        wrapMode: Text.NoWrap
    }
}
