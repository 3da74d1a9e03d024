import QtQuick
import QtQuick.Layouts
import Tavu.Ui

// Below a text that the user writes: what is wrong with it, and how long it is and may be.
RowLayout {
    id: status

    required property string errorText
    required property int length
    required property int longest

    AppText {
        Layout.fillWidth: true
        text: status.errorText
        look: Theme.bodySmall
        color: Theme.dangerTextColor
    }
    AppText {
        readonly property bool isTooLong: status.length > status.longest

        text: `${status.length} / ${status.longest}`
        look: Theme.bodySmall
        font.weight: isTooLong ? Font.Bold : Font.Normal
        color: isTooLong ? Theme.dangerTextColor : Theme.secondaryTextColor
    }
}
