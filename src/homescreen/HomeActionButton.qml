import QtQuick
import Tavu.Ui

Pressable {
    id: button

    required property color color
    property real size: 46

    width: Math.max(size, label.implicitWidth)
    height: size + 3 + label.height
    radius: size / 2
    shrink: 0.94

    GradientBox {
        anchors.horizontalCenter: parent.horizontalCenter
        width: button.size
        height: button.size
        radius: button.size / 2
        colors: [button.color, Theme.blend(button.color, "#FFFFFF", 0.28)]
        borderColor: "#80FFFFFF"
        borderWidth: 1.5

        SoftShadow {
            anchors.fill: parent
            radius: button.size / 2
            color: Theme.tint(button.color, 0.35)
            blur: 10
            drop: 3
        }
        AppIcon {
            anchors.centerIn: parent
            icon: button.icon.name
            size: button.size / 2
            color: "#FFFFFF"
        }
    }
    AppText {
        id: label

        anchors.bottom: parent.bottom
        anchors.horizontalCenter: parent.horizontalCenter
        text: button.text
        look: Theme.labelSmall
        font.pixelSize: 11
        font.weight: Font.Bold
        lineHeight: 12
        color: Theme.isDarkTheme ? "#BDBDBD" : button.color
        horizontalAlignment: Text.AlignHCenter
        maximumLineCount: 2
    }
}
