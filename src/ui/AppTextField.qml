import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// `errorText` stands below the field and turns it red.
T.TextField {
    id: field

    property string errorText
    property int longest: 32767 // in characters; this is Qt's own limit for text fields
    readonly property alias isTooLong: limit.isExceeded
    property color accent: Theme.primaryColor // of the border, while the user writes in the field
    readonly property color ink: enabled ? Theme.themeTextColor : Theme.disabledTextColor
    // The field scrolls to its caret. While nobody writes in it, a long text is shown from its beginning instead.
    readonly property bool isShortened: !activeFocus && contentWidth > width - leftPadding - rightPadding

    implicitWidth: 240
    implicitHeight: 48 + (errorText === "" ? 0 : fault.implicitHeight + 4)
    leftPadding: 16
    rightPadding: 16
    topPadding: 0
    bottomPadding: errorText === "" ? 0 : fault.implicitHeight + 4
    font.family: Theme.fontFamily
    font.pixelSize: Theme.bodyLarge.size
    color: isShortened ? "transparent" : ink
    placeholderTextColor: Theme.adaptiveGreyTextColor
    selectionColor: Theme.tint(Theme.primaryColor, 0.35)
    selectedTextColor: Theme.themeTextColor
    horizontalAlignment: TextInput.AlignLeft
    verticalAlignment: TextInput.AlignVCenter
    selectByMouse: true
    hoverEnabled: true

    TextLimit { id: limit; field: field; longest: field.longest }
    AppText {
        // In the middle it stands beside the caret, which would look like a part of it.
        readonly property bool isAtCaret: field.activeFocus && field.horizontalAlignment === TextInput.AlignHCenter

        x: field.leftPadding + (isAtCaret ? contentWidth / 2 + 4 : 0)
        width: field.width - field.leftPadding - field.rightPadding
        height: box.height
        visible: field.isShortened || (!field.length && !field.preeditText)
        text: field.isShortened ? field.displayText : field.placeholderText
        look: Theme.bodyLarge
        color: field.isShortened ? field.ink : field.placeholderTextColor
        horizontalAlignment: field.horizontalAlignment
        verticalAlignment: Text.AlignVCenter
        maximumLineCount: 1
    }
    AppText {
        id: fault

        y: box.height + 4
        width: field.width
        text: field.errorText
        look: Theme.bodySmall
        color: Theme.dangerTextColor
    }

    background: Item {
        Rectangle {
            id: box

            width: parent.width
            height: 48
            radius: Theme.radius
            color: Theme.mutedSurfaceColor
            border.width: field.activeFocus ? 2 : 1
            border.color: field.errorText !== "" ? Theme.dangerTextColor
                                                 : field.activeFocus ? field.accent
                                                 : field.hovered ? Theme.adaptiveGreyTextColor : Theme.secondaryGrey
        }
    }
}
