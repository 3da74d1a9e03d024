import QtQuick
import QtQuick.Layouts
import Tavu.Settings
import Tavu.Ui

// Answers with the colour that the user's texts shall have.
AppDialog {
    id: dialog

    required property color initialColor
    property real hue: Math.max(0, initialColor.hsvHue) // that of a grey is -1
    property real saturation: initialColor.hsvSaturation
    property real value: initialColor.hsvValue
    readonly property color color: Qt.hsva(hue, saturation, value, 1)
    readonly property color legible: SettingsDialogs.legibleTextColor(color)

    maximumWidth: 348
    title: Tr.t("settings.text_color")

    component Thumb: Rectangle {
        width: 22
        height: 22
        radius: 11
        border.width: 3
        border.color: "#FFFFFF"

        SoftShadow { anchors.fill: parent; radius: 11; blur: 6; drop: 1; color: "#66000000" }
    }

    // The field in which saturation and brightness are chosen. Colours have the same places in every language.
    Item {
        id: pad

        Layout.fillWidth: true
        implicitHeight: 180
        LayoutMirroring.enabled: false
        LayoutMirroring.childrenInherit: true

        function take(x: real, y: real) {
            dialog.saturation = Math.max(0, Math.min(x / width, 1))
            dialog.value = 1 - Math.max(0, Math.min(y / height, 1))
        }

        GradientBox { anchors.fill: parent; radius: 12; direction: GradientBox.Horizontal; colors: ["#FFFFFF", Qt.hsva(dialog.hue, 1, 1, 1)] }
        GradientBox { anchors.fill: parent; radius: 12; direction: GradientBox.Vertical; colors: ["#00000000", "#FF000000"] }
        Thumb { x: dialog.saturation * parent.width - 11; y: (1 - dialog.value) * parent.height - 11; color: dialog.color }
        MouseArea {
            anchors.fill: parent
            preventStealing: true
            onPressed: mouse => pad.take(mouse.x, mouse.y)
            onPositionChanged: mouse => pad.take(mouse.x, mouse.y)
        }
    }
    Item {
        id: bar

        Layout.fillWidth: true
        implicitHeight: 26
        LayoutMirroring.enabled: false
        LayoutMirroring.childrenInherit: true

        function take(x: real) { dialog.hue = Math.max(0, Math.min(x / width, 1)) }

        GradientBox {
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width
            height: 16
            radius: 8
            direction: GradientBox.Horizontal
            colors: ["#FF0000", "#FFFF00", "#00FF00", "#00FFFF", "#0000FF", "#FF00FF", "#FF0000"]
        }
        Thumb { x: dialog.hue * parent.width - 11; y: 2; color: Qt.hsva(dialog.hue, 1, 1, 1) }
        MouseArea {
            anchors.fill: parent
            preventStealing: true
            onPressed: mouse => bar.take(mouse.x)
            onPositionChanged: mouse => bar.take(mouse.x)
        }
    }
    Rectangle {
        Layout.fillWidth: true
        implicitHeight: Math.max(52, preview.implicitHeight + 24)
        radius: 12
        color: "#FFFFFF"
        border.color: "#E0E0E0"

        RowLayout {
            anchors.fill: parent
            anchors.margins: 12
            spacing: 12

            Rectangle { implicitWidth: 28; implicitHeight: 28; radius: 14; color: dialog.legible }
            AppText {
                id: preview

                Layout.fillWidth: true
                // In the dark theme, texts have the colour of their writer's role.
                text: Tr.t(Theme.isDarkTheme ? "settings.text_color_preview_dark" : "settings.text_color_preview")
                font.pixelSize: 15
                font.weight: Font.DemiBold
                color: dialog.legible
            }
        }
    }
    RowLayout {
        Layout.fillWidth: true
        visible: SettingsDialogs.isLightColor(dialog.color)
        spacing: 8

        AppIcon { icon: "info-outline"; size: 18; color: Theme.adaptiveGreyTextColor }
        AppText { Layout.fillWidth: true; text: Tr.t("settings.text_color_auto_darkened"); look: Theme.bodySmall }
    }

    buttons: [
        AppButton {
            kind: AppButton.Plain
            text: Tr.t("settings.text_color_default")
            onClicked: dialog.answered(Qt.color("#000000"))
        },
        AppButton { kind: AppButton.Plain; text: Tr.t("common.cancel"); onClicked: dialog.close() },
        AppButton { focus: true; text: Tr.t("common.ok"); onClicked: dialog.answered(dialog.legible) }
    ]
}
