import QtQuick
import QtQuick.Layouts
import Tavu.Ui

// Shows the user his photo before it is sent. Its result is true when he wants to send it.
AppPopup {
    id: dialog

    required property url picture
    readonly property color blue: Theme.isDarkTheme ? "#90CAF9" : "#1976D2"

    maximumWidth: 350
    height: Math.min(implicitHeight, 500, parent ? parent.height - 32 : 500)

    background: Rectangle {
        radius: 16
        color: dialog.surfaceColor

        SoftShadow { anchors.fill: parent; radius: 16; blur: 32; drop: 10; color: "#4D000000" }
        GradientBox {
            width: parent.width
            height: header.height
            radius: 16
            flatBottom: true
            colors: [Theme.isDarkTheme ? "#1A2F45" : "#E3F2FD"]
        }
    }

    contentItem: ColumnLayout {
        spacing: 16
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        RowLayout {
            id: header

            Layout.fillWidth: true
            Layout.preferredHeight: 56
            spacing: 8

            AppIcon { Layout.leftMargin: 16; icon: "photo"; color: dialog.blue }
            AppText {
                Layout.fillWidth: true
                Layout.rightMargin: 16
                text: Tr.t("chat.photo.preview_title")
                font.pixelSize: 18
                font.weight: Font.Bold
                color: dialog.blue
            }
        }
        Item {
            id: place

            Layout.fillWidth: true
            Layout.fillHeight: true
            Layout.margins: 16
            Layout.topMargin: 0
            Layout.bottomMargin: 0
            implicitHeight: 300

            BusyIndicator { anchors.centerIn: parent; visible: photo.status === Image.Loading }
            Image {
                id: photo

                anchors.fill: parent
                asynchronous: true
                autoTransform: true
                fillMode: Image.PreserveAspectFit
                source: dialog.picture
                sourceSize.width: 640
                sourceSize.height: 640
            }
        }
        RowLayout {
            Layout.fillWidth: true
            Layout.margins: 16
            Layout.topMargin: 0
            spacing: 12

            AppButton {
                Layout.fillWidth: true
                Layout.preferredWidth: 1
                kind: AppButton.Outlined
                color: Theme.secondaryTextColor
                icon.name: "close"
                text: Tr.t("chat.photo.preview_cancel")
                onClicked: dialog.answered(false)
            }
            AppButton {
                Layout.fillWidth: true
                Layout.preferredWidth: 1
                focus: true
                color: "#1976D2"
                icon.name: "send"
                text: Tr.t("chat.photo.preview_send")
                onClicked: dialog.answered(true)
            }
        }
    }
}
