import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// The field where messages are written. It grows with its lines, then scrolls. Enter sends, Shift+Enter begins a new
// line. It also listens to keys that are pressed beside it (`around`).
FocusScope {
    id: box

    property alias text: area.text
    property alias field: area // for its caret, selection and clipboard
    property string placeholder
    property real fontSize: 16
    property int weight: Font.Normal
    property color textColor: Theme.themeTextColor
    property color placeholderColor: Theme.isDarkTheme ? "#8AFFFFFF" : Theme.adaptiveGreyTextColor
    property int minimumLines: 1
    property int maximumLines: 5
    readonly property real verticalPadding: Math.round(Math.max(8, Math.min(fontSize * 0.4, 12)))
    readonly property real leastHeight: heightFor(line.contentHeight) // with one line

    property alias addressee: area.addressee // where one field serves several people: who gets the text
    property alias rightToLeft: keys.rightToLeft
    property alias takesPictures: keys.takesPictures // pictures can be pasted from the clipboard
    property alias makesEmoji: keys.makesEmoji // ":)" becomes an emoji
    property alias around: keys.around // an item in which one can type without a click into the field

    signal submitted
    signal picturePasted

    // Removes what was sent. He may have gone on writing meanwhile: returns whether he has.
    function forget(sent: string): bool {
        if (text.startsWith(sent))
            area.remove(0, sent.length)
        return text.trim() !== ""
    }

    // Shows a draft. Ctrl+Z brings back nothing from before, which may have been written to somebody else.
    function begin(draft: string) {
        text = draft
        keys.forgetEdits()
    }

    function heightFor(text: real): real { return Math.max(40, Math.ceil(text + 2 * verticalPadding)) }

    implicitWidth: 240
    implicitHeight: heightFor(Math.max(minimumLines, Math.min(area.lineCount, maximumLines)) * line.contentHeight)

    Rectangle {
        anchors.fill: parent
        radius: Math.min(24, height / 2)
        color: Theme.isDarkTheme ? "#1AFFFFFF" : "#F5F5F5"
        border.width: area.activeFocus ? 1 : 0
        border.color: Theme.tint(Theme.primaryColor, 0.6)
    }
    // Letters that the font lacks come from another font with higher lines. The field is as high as those from the
    // start, so it doesn't jump with the first such letter.
    TextEdit {
        id: line

        visible: false
        font: area.font
        text: "Aج😀"
    }
    ChatKeys {
        id: keys

        field: area
        onSubmitted: box.submitted()
        onPicturePasted: box.picturePasted()
    }
    Flickable {
        id: flickable

        anchors.fill: parent
        anchors.topMargin: 2
        anchors.bottomMargin: 2
        boundsBehavior: Flickable.StopAtBounds
        clip: contentHeight > height

        T.TextArea.flickable: T.TextArea {
            id: area

            property string addressee // Letters gives nobody what was begun for somebody else

            focus: true
            leftPadding: 12
            rightPadding: 12
            topPadding: box.verticalPadding - 2
            bottomPadding: box.verticalPadding - 2
            implicitWidth: contentWidth + leftPadding + rightPadding
            implicitHeight: Math.max(contentHeight + topPadding + bottomPadding, flickable.height)
            font.family: Theme.fontFamily
            font.pixelSize: box.fontSize
            font.weight: box.weight
            color: box.textColor
            cursorDelegate: Caret { field: area }
            selectionColor: Theme.tint(Theme.primaryColor, 0.35)
            selectedTextColor: color
            selectByMouse: true
            textFormat: TextEdit.PlainText
            wrapMode: TextEdit.Wrap
            verticalAlignment: box.minimumLines > 1 ? TextEdit.AlignTop : TextEdit.AlignVCenter
            // While the keyboard writes from the right, Qt takes the sides of an empty text the other way round.
            horizontalAlignment: keys.rightToLeft !== (length === 0 && Qt.inputMethod["inputDirection"] === Qt.RightToLeft)
                                 ? TextEdit.AlignRight : TextEdit.AlignLeft
            LayoutMirroring.enabled: false
            Accessible.name: box.placeholder
            // Tab leaves the field and is not written, so that people without a mouse can get out.
            Keys.onTabPressed: nextItemInFocusChain(true).forceActiveFocus(Qt.TabFocusReason)
            Keys.onBacktabPressed: nextItemInFocusChain(false).forceActiveFocus(Qt.BacktabFocusReason)

            TextFieldMenu { field: area; pictures: keys }
            AppText {
                anchors.fill: parent
                anchors.leftMargin: area.leftPadding
                anchors.rightMargin: area.rightPadding
                anchors.topMargin: area.topPadding
                anchors.bottomMargin: area.bottomPadding
                visible: area.length === 0 && area.preeditText === ""
                text: box.placeholder
                font: area.font
                color: box.placeholderColor
                horizontalAlignment: keys.rightToLeft ? Text.AlignRight : Text.AlignLeft
                verticalAlignment: area.verticalAlignment
                maximumLineCount: 1
                LayoutMirroring.enabled: false
            }
        }
    }
}
