import QtQuick
import QtQuick.Layouts
import Tavu.Ui

// A section of the settings: its title, and what can be set there.
Rectangle {
    id: card

    property string icon
    property string title // may be empty, when the contents explain themselves
    property string value // at the end of the title's row
    default property alias body: column.data

    implicitHeight: column.implicitHeight + 24
    radius: 10
    color: Theme.themeForegroundColor
    border.color: Theme.themedBorderColor

    ColumnLayout {
        id: column

        x: 14
        y: 12
        width: parent.width - 28
        spacing: 10

        RowLayout {
            Layout.fillWidth: true
            visible: card.title !== ""
            spacing: 8

            AppIcon { icon: card.icon; size: 20; color: Theme.primaryColor }
            AppText {
                Layout.fillWidth: true
                text: card.title
                font.pixelSize: 13
                font.weight: Font.DemiBold
            }
            AppText {
                visible: text !== ""
                text: card.value
                look: Theme.titleMedium
                color: Theme.primaryColor
            }
        }
    }
}
