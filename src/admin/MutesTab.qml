import QtQuick
import Tavu.Admin
import Tavu.Ui

DashboardFrame {
    id: view

    required property ActiveMutes tab

    section: view.tab

    GradientBox {
        id: summary

        readonly property color ink: Theme.textOn(colors[0])

        x: 20
        width: parent.width - 40
        height: 64
        radius: Theme.radius
        direction: GradientBox.Horizontal
        colors: ["#FF9800", "#FF5722"]

        Row {
            id: columns

            anchors.fill: parent
            anchors.margins: 8

            Repeater {
                model: view.tab.counts

                Column {
                    id: column

                    required property var modelData

                    width: columns.width / view.tab.counts.length
                    spacing: 2

                    Row {
                        anchors.horizontalCenter: parent.horizontalCenter
                        spacing: 6

                        AppIcon { icon: column.modelData.icon; size: 20; color: summary.ink }
                        AppText { text: column.modelData.count; look: Theme.titleMedium; color: summary.ink }
                    }
                    AppText {
                        width: parent.width - 6
                        anchors.horizontalCenter: parent.horizontalCenter
                        text: column.modelData.text
                        font.pixelSize: 11
                        color: summary.ink
                        horizontalAlignment: Text.AlignHCenter
                        maximumLineCount: 2
                    }
                }
            }
        }
    }
    CardPages {
        anchors.fill: parent
        anchors.topMargin: summary.height + 8
        pages: view.tab.pages
        onRefresh: view.tab.reload()
    }
}
