import QtQuick
import Tavu.Profile
import Tavu.Ui

// One field of the profile's editor, with one or several lines.
Item {
    id: row

    required property ProfileForm form
    required property var field // one of ProfileForm's fields
    required property color accent
    readonly property color color: field.color.valid ? Theme.distinct(field.color) : accent
    readonly property int longest: form.longest(field.code)

    implicitHeight: entry.y + entry.height

    AppText {
        id: label

        anchors.left: parent.left
        anchors.leftMargin: 52
        anchors.right: parent.right
        text: row.field.label
        look: Theme.labelMedium
        color: Theme.secondaryTextColor
    }
    TintedIconTile {
        anchors.left: parent.left
        y: entry.y + 4
        icon: row.field.icon
        accent: row.color
    }
    Loader {
        id: entry

        anchors.left: parent.left
        anchors.leftMargin: 52
        anchors.right: parent.right
        y: label.height + 4
        sourceComponent: row.field.lines > 1 ? lines : line
    }
    Component {
        id: line

        AppTextField {
            accent: row.color
            text: row.form.text(row.field.code)
            placeholderText: row.field.hint
            longest: row.longest
            Accessible.name: row.field.label
            Component.onCompleted: Qt.callLater(ensureVisible, 0) // shows a long text's beginning, not its end
            onTextEdited: row.form.enter(row.field.code, text)
        }
    }
    Component {
        id: lines

        AppTextArea {
            accent: row.color
            lines: row.field.lines
            value: row.form.text(row.field.code)
            placeholderText: row.field.hint
            longest: row.longest
            Accessible.name: row.field.label
            onEdited: row.form.enter(row.field.code, text)
        }
    }
}
