import QtQuick
import Tavu.Ui

// Stands in place of the message field and tells why the user can't write.
Rectangle {
    id: bar

    required property color accent
    required property string icon
    required property string text
    property string action
    property string actionIcon
    property color actionColor: accent

    signal actionClicked

    implicitHeight: Math.max(52, label.height + 24)
    color: Theme.blend(Theme.themeForegroundColor, accent, 0.1)

    SoftShadow { anchors.fill: parent; radius: 0; blur: 4; drop: -2; color: "#33000000" }
    AppIcon {
        id: mark

        anchors.left: parent.left
        anchors.leftMargin: 16
        anchors.verticalCenter: parent.verticalCenter
        icon: bar.icon
        size: 20
        color: label.color
    }
    AppText {
        id: label

        anchors.left: mark.right
        anchors.leftMargin: 12
        anchors.right: button.left
        anchors.rightMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        text: bar.text
        color: Theme.isDarkTheme ? Theme.blend(bar.accent, "#FFFFFF", 0.55) : Theme.blend(bar.accent, "#000000", 0.3)
    }
    AppButton {
        id: button

        anchors.right: parent.right
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        width: visible ? implicitWidth : 0
        visible: bar.action !== ""
        kind: AppButton.Plain
        color: Theme.isDarkTheme ? Theme.blend(bar.actionColor, "#FFFFFF", 0.4) : bar.actionColor
        icon.name: bar.actionIcon
        text: bar.action
        onClicked: bar.actionClicked()
    }
}
