import QtQuick
import Tavu.Ui

// `color` is the accent; `danger` makes it red. While `busy` it turns a spinner and can't be pressed.
Pressable {
    id: button

    enum Kind { Filled, Outlined, Plain }

    property int kind: AppButton.Filled
    property bool danger: false
    property bool busy: false
    property textStyle look: Theme.labelLarge
    property color color: !danger ? Theme.primaryColor
                                  : kind === AppButton.Filled ? Theme.dangerColor : Theme.dangerTextColor
    readonly property color textColor: {
        if (!enabled && !busy)
            return Theme.disabledTextColor
        if (kind !== AppButton.Filled)
            return color
        return Theme.textOn(color)
    }

    enabled: !busy
    implicitWidth: Math.max(kind === AppButton.Plain ? 64 : 96, implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: Math.max(44, implicitContentHeight + topPadding + bottomPadding)
    horizontalPadding: kind === AppButton.Plain ? 14 : 20
    verticalPadding: 8
    spacing: 8

    contentItem: Item {
        implicitWidth: label.implicitWidth + mark.width + row.spacing
        implicitHeight: row.implicitHeight

        Row {
            id: row

            anchors.centerIn: parent
            spacing: mark.width > 0 && label.text !== "" ? button.spacing : 0

            Item {
                id: mark

                width: button.busy || button.icon.name !== "" ? 20 : 0
                height: width
                anchors.verticalCenter: parent.verticalCenter

                AppIcon {
                    visible: !button.busy
                    icon: button.icon.name
                    size: 20
                    color: button.textColor
                }
                BusyIndicator {
                    anchors.fill: parent
                    visible: button.busy
                    color: button.textColor
                }
            }
            AppText {
                id: label

                readonly property real most: button.availableWidth - mark.width - row.spacing
                readonly property bool isLong: implicitWidth > most + 1 // layouts give whole pixels

                anchors.verticalCenter: parent.verticalCenter
                // Set only then, as it would disturb the layout around the button.
                width: isLong ? most : undefined
                text: button.text
                look: button.look
                color: button.textColor
                horizontalAlignment: Text.AlignHCenter
                maximumLineCount: 2
            }
        }
    }

    background: Rectangle {
        radius: button.radius
        color: {
            if (button.kind !== AppButton.Filled)
                return Theme.tint(button.color, button.down ? 0.16 : button.hovered ? 0.08 : 0)
            if (!button.enabled && !button.busy)
                return Theme.tint(Theme.themeTextColor, 0.08)
            return Theme.blend(button.color, "#000000", button.down ? 0.16 : button.hovered ? 0.08 : 0)
        }
        border.width: button.kind === AppButton.Outlined ? 1 : 0
        border.color: Theme.tint(button.textColor, 0.5)
        Behavior on color { ColorAnimation { duration: 100 } }
    }
}
