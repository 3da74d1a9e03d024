import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// A text of some lines that others will read, whatever their language. It is taken for Arabic, so it stands right to
// left. Agreed for what staff write about their room; a profile's texts do the same.
T.TextArea {
    id: area

    property string value // what the program has the field show; it doesn't disturb who is writing there
    property int longest: 32767 // in characters; this is Qt's own limit for text fields
    readonly property alias isTooLong: limit.isExceeded
    property color accent: Theme.primaryColor // of the border, while the user writes in the field
    property int lines: 3 // at least; the field grows with the text

    property bool isBeingSet: false

    signal edited // the user has changed the text; not sent when the program sets it

    implicitWidth: 240
    implicitHeight: Math.max(lines * 22, contentHeight) + topPadding + bottomPadding
    padding: 12
    font.family: Theme.fontFamily
    font.pixelSize: Theme.bodyLarge.size
    color: Theme.themeTextColor
    cursorDelegate: Caret { field: area }
    selectionColor: Theme.tint(Theme.primaryColor, 0.35)
    selectedTextColor: color
    selectByMouse: true
    hoverEnabled: true
    textFormat: TextEdit.PlainText
    wrapMode: TextEdit.Wrap
    // While the keyboard writes from the right, Qt takes the sides of an empty text the other way round.
    horizontalAlignment: length === 0 && Qt.inputMethod["inputDirection"] === Qt.RightToLeft ? TextEdit.AlignLeft : TextEdit.AlignRight
    LayoutMirroring.enabled: false
    Accessible.name: placeholderText
    Keys.onTabPressed: nextItemInFocusChain(true).forceActiveFocus(Qt.TabFocusReason)
    Keys.onBacktabPressed: nextItemInFocusChain(false).forceActiveFocus(Qt.BacktabFocusReason)
    onTextChanged: if (!isBeingSet) edited()
    onValueChanged: {
        if (value.trim() === text.trim()) // what was saved lacks the last space, and he writes on
            return
        const behind = length - cursorPosition
        isBeingSet = true
        text = value
        isBeingSet = false
        cursorPosition = Math.max(0, length - behind)
    }

    background: Rectangle {
        radius: Theme.radius
        color: Theme.mutedSurfaceColor
        border.width: area.activeFocus ? 2 : 1
        border.color: area.activeFocus ? area.accent : area.hovered ? Theme.adaptiveGreyTextColor : Theme.secondaryGrey
    }

    TextFieldMenu { field: area }
    TextLimit { id: limit; field: area; longest: area.longest }
    AppText {
        x: area.leftPadding
        y: area.topPadding
        width: area.width - area.leftPadding - area.rightPadding
        visible: area.length === 0 && area.preeditText === ""
        text: area.placeholderText
        look: Theme.bodyLarge
        color: Theme.adaptiveGreyTextColor
        horizontalAlignment: Text.AlignRight
        maximumLineCount: area.lines
        LayoutMirroring.enabled: false
    }
}
