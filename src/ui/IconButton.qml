import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// A round button that shows only an icon: `text` tells what it does, as its tooltip and to screen readers.
T.AbstractButton {
    id: button

    property color color: Theme.themeTextColor
    property real iconSize: 24

    implicitWidth: iconSize + 16
    implicitHeight: iconSize + 16
    focusPolicy: Qt.StrongFocus
    hoverEnabled: true
    scale: down ? 0.92 : 1
    Behavior on scale { NumberAnimation { duration: 100 } }
    Keys.onReturnPressed: event => event.isAutoRepeat || button.clicked()
    Keys.onEnterPressed: event => event.isAutoRepeat || button.clicked()

    contentItem: Item {
        AppIcon {
            anchors.centerIn: parent
            icon: button.icon.name
            size: button.iconSize
            color: button.enabled ? button.color : Theme.secondaryGrey
        }
    }
    background: Rectangle {
        radius: width / 2
        color: Theme.tint(button.color, button.down ? 0.16 : button.hovered ? 0.08 : 0)

        FocusRing { control: button; gap: 0; radius: width / 2 }
    }

    AppToolTip { control: button; text: button.text }
}
