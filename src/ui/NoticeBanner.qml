import QtQuick
import Tavu.Ui

// A coloured strip with a message that can be closed.
Rectangle {
    id: banner

    property string text
    readonly property color ink: Theme.textOn(color)

    signal closeClicked

    implicitWidth: 360
    implicitHeight: Math.max(48, label.implicitHeight + 24)
    radius: 12
    LayoutMirroring.enabled: Tr.rightToLeft // also where it stands outside a dialog's contents
    LayoutMirroring.childrenInherit: true
    Accessible.role: Accessible.AlertMessage
    Accessible.name: text
    Behavior on color { ColorAnimation { duration: 200 } }

    SoftShadow { anchors.fill: parent; color: "#40000000" }
    AppText {
        id: label

        anchors.left: parent.left
        anchors.leftMargin: 16
        anchors.right: closeButton.left
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        text: banner.text
        look: Theme.labelLarge
        color: banner.ink
    }
    IconButton {
        id: closeButton

        anchors.right: parent.right
        anchors.rightMargin: 6
        anchors.verticalCenter: parent.verticalCenter
        icon.name: "close"
        iconSize: 20
        color: banner.ink
        text: Tr.t("common.close")
        onClicked: banner.closeClicked()
    }
}
