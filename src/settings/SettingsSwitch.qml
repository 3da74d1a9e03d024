import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Ui

// A switch. It shows `isOn`, which a press alone doesn't change: `toggledTo` only tells what the user wants.
T.AbstractButton {
    id: row

    required property bool isOn
    property string hint
    readonly property bool costsNothing: true // so it can be turned back at once (Pointer.h)

    signal toggledTo(bool on)

    Layout.fillWidth: true
    implicitHeight: Math.max(44, contentItem.implicitHeight + 8)
    hoverEnabled: true
    Accessible.role: Accessible.CheckBox
    Accessible.checked: isOn
    onClicked: toggledTo(!isOn)

    contentItem: RowLayout {
        spacing: 10

        AppIcon {
            visible: row.icon.name !== ""
            icon: row.icon.name
            size: 20
            color: row.isOn ? Theme.primaryColor : Theme.secondaryGrey
        }
        Column {
            Layout.fillWidth: true

            AppText { width: parent.width; text: row.text; look: Theme.labelLarge }
            AppText {
                width: parent.width
                visible: text !== ""
                text: row.hint
                look: Theme.labelSmall
                color: Theme.adaptiveGreyTextColor
            }
        }
        AppSwitch { checked: row.isOn; focusPolicy: Qt.NoFocus; enabled: false }
    }

    FocusRing { control: row }
}
