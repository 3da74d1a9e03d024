import QtQuick
import Tavu.Ui

// The coloured band on top of a prompt, with its icon in a circle and a way out.
GradientBox {
    id: header

    required property string icon
    property bool compact: false

    signal closeClicked

    implicitWidth: 360
    implicitHeight: compact ? 92 : 132
    radius: 20
    flatBottom: true
    circles: [
        {x: Tr.rightToLeft ? 16 : width - 16, y: 8, size: 100, color: "#1FFFFFFF"},
        {x: Tr.rightToLeft ? width - 20 : 20, y: height - 4, size: 70, color: "#1FFFFFFF"},
        {x: width / 2, y: height / 2 + 3, size: 92, color: "#40000000", soft: true}
    ]

    Rectangle {
        anchors.centerIn: parent
        width: Math.min(64, header.height - 12)
        height: width
        radius: width / 2
        color: "#2EFFFFFF"
        border.color: "#4DFFFFFF"

        AppIcon {
            anchors.centerIn: parent
            icon: header.icon
            size: parent.width / 2
            color: Theme.textOn(header.colors[0])
        }
    }
    IconButton {
        anchors.right: parent.right
        anchors.top: parent.top
        anchors.margins: 8
        icon.name: "close"
        color: Theme.tint(Theme.textOn(header.colors[0]), 0.8)
        text: Tr.t("guest_prompt.not_now")
        onClicked: header.closeClicked()
    }
}
