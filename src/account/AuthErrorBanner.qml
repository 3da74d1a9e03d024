import QtQuick
import Tavu.Ui

// Tells why a sign-in failed.
Rectangle {
    id: banner

    required property string text
    property bool dismissible: false

    signal dismissed

    implicitWidth: 320
    implicitHeight: Math.max(label.implicitHeight, dismissible ? closeButton.height - 12 : 0) + 24
    radius: 12
    color: Theme.isDarkTheme ? "#29F44336" : "#FFEBEE"
    border.color: Theme.isDarkTheme ? "#59F44336" : "#FFCDD2"
    Accessible.role: Accessible.AlertMessage
    Accessible.name: text

    AppIcon {
        id: mark

        anchors.left: parent.left
        anchors.leftMargin: 12
        y: 12
        icon: "error-outline"
        size: 18
        color: Theme.isDarkTheme ? "#EF9A9A" : "#E53935"
    }
    AppText {
        id: label

        anchors.left: mark.right
        anchors.leftMargin: 8
        anchors.right: closeButton.visible ? closeButton.left : parent.right
        anchors.rightMargin: closeButton.visible ? 4 : 12
        y: 12
        text: banner.text
        font.pixelSize: 13
        lineHeight: Math.round(font.pixelSize * 1.4)
        color: Theme.isDarkTheme ? "#EF9A9A" : "#B71C1C"
    }
    IconButton {
        id: closeButton

        anchors.right: parent.right
        anchors.rightMargin: 4
        y: 4
        visible: banner.dismissible
        icon.name: "close"
        iconSize: 18
        color: label.color
        text: Tr.t("common.close")
        onClicked: banner.dismissed()
    }
}
