import QtQuick
import Tavu.Ui

// Stands in place of a voice note that can't be played.
Rectangle {
    id: label

    readonly property color ink: Theme.adaptiveGreyTextColor

    implicitWidth: row.width + 24
    implicitHeight: row.height + 16
    radius: 8
    color: Theme.isDarkTheme ? "#3D3D3D" : "#EEEEEE"

    Row {
        id: row

        anchors.centerIn: parent
        spacing: 8

        AppIcon { icon: "mic"; size: 20; color: label.ink }
        AppText { width: Math.ceil(implicitWidth); text: Tr.t("msg.voice.label"); color: label.ink }
    }
}
