import QtQuick
import QtQuick.Templates as T
import Tavu.App
import Tavu.Ui

// This version may not be used any more. The user can only update.
Rectangle {
    color: Theme.themePageBackgroundColor

    Flickable {
        id: area

        anchors.fill: parent
        anchors.bottomMargin: button.height + 40
        contentHeight: Math.max(height, texts.height + 48)
        boundsBehavior: Flickable.StopAtBounds
        T.ScrollBar.vertical: AppScrollBar {}

        Column {
            id: texts

            x: (area.width - width) / 2
            y: (area.contentHeight - height) / 2
            width: Math.min(area.width - 48, 440)
            spacing: 20

            Rectangle {
                anchors.horizontalCenter: parent.horizontalCenter
                width: 96
                height: 96
                radius: 48
                color: Theme.tint(Theme.primaryColor, 0.12)

                AppIcon {
                    anchors.centerIn: parent
                    icon: "system-update-alt"
                    size: 44
                    color: Theme.primaryColor
                }
            }
            AppText {
                width: parent.width
                text: ForcedUpdate.ownText("update.title")
                font.pixelSize: 24
                font.weight: Font.Bold
                horizontalAlignment: Text.AlignHCenter
            }
            AppText {
                width: parent.width
                text: ForcedUpdate.description
                font.pixelSize: 15
                lineHeight: Math.round(font.pixelSize * 1.55)
                color: Theme.secondaryTextColor
                horizontalAlignment: Text.AlignHCenter
            }
            Rectangle {
                width: parent.width
                height: rows.height
                radius: Theme.radius
                color: Theme.themeForegroundColor
                border.color: Theme.themedBorderColor
                visible: ForcedUpdate.currentVersion !== "" && ForcedUpdate.minVersion !== ""

                Column {
                    id: rows

                    width: parent.width

                    VersionRow {
                        label: ForcedUpdate.ownText("update.current_version_label")
                        version: ForcedUpdate.currentVersion
                        color: "#E53935"
                    }
                    Rectangle {
                        width: parent.width
                        height: 1
                        color: Theme.themedBorderColor
                    }
                    VersionRow {
                        label: ForcedUpdate.ownText("update.required_version_label")
                        version: ForcedUpdate.minVersion
                        color: "#43A047"
                    }
                }
            }
        }
    }
    AppButton {
        id: button

        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 24
        width: Math.min(parent.width - 48, 440)
        height: 52
        radius: 14
        look: Theme.titleMedium
        icon.name: "file-download"
        text: ForcedUpdate.ownText("update.button")
        onClicked: ForcedUpdate.openUpdateLink()
    }

    component VersionRow: Item {
        id: row

        required property string label
        required property string version
        required property color color

        width: parent ? parent.width : 0
        height: 60

        AppText {
            anchors.left: parent.left
            anchors.right: chip.left
            anchors.margins: 16
            anchors.verticalCenter: parent.verticalCenter
            text: row.label
            maximumLineCount: 2
        }
        Rectangle {
            id: chip

            anchors.right: parent.right
            anchors.rightMargin: 16
            anchors.verticalCenter: parent.verticalCenter
            width: number.implicitWidth + 24
            height: number.implicitHeight + 10
            radius: 8
            color: Theme.tint(row.color, 0.12)

            AppText {
                id: number

                anchors.centerIn: parent
                text: "v" + row.version
                color: Theme.distinct(row.color)
                font.weight: Font.Bold
            }
        }
    }
}
