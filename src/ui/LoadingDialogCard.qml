import QtQuick
import Tavu.Ui

// What a dialog shows while something loads.
Rectangle {
    id: card

    property bool dark: Theme.isDarkTheme

    implicitWidth: 220
    implicitHeight: column.height + 56
    radius: 20
    color: dark ? "#1A1F2B" : "#FFFFFF"

    SoftShadow {
        anchors.fill: parent
        radius: card.radius
        blur: 24
        drop: 8
        color: card.dark ? "#80000000" : "#33000000"
    }
    Column {
        id: column

        anchors.centerIn: parent
        width: parent.width - 40
        spacing: 16

        BusyIndicator {
            anchors.horizontalCenter: parent.horizontalCenter
            color: "#009688"
            stroke: 2.8
        }
        AppText {
            width: parent.width
            text: Tr.t("common.loading")
            look: Theme.labelLarge
            color: card.dark ? "#B3FFFFFF" : "#757575"
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
