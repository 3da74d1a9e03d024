import QtQuick
import Tavu.Ui

// Where notices appear. It covers the window, above all pages and dialogs, and lets taps through.
Item {
    id: host

    anchors.fill: parent
    z: 2e6 // dialogs lie at one million
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true

    Rectangle {
        id: bar

        readonly property color shownColor: Notices.color.a > 0 ? Notices.color : Theme.isDarkTheme ? "#424242" : "#323232"

        anchors.horizontalCenter: parent.horizontalCenter
        y: host.height - height - 20
        width: Math.min(host.width - 32, 560)
        height: label.implicitHeight + 28
        radius: Theme.radius
        color: shownColor
        opacity: Notices.visible ? 1 : 0
        visible: opacity > 0
        Accessible.role: Accessible.AlertMessage
        Accessible.name: Notices.text
        Behavior on opacity { NumberAnimation { duration: 150 } }

        SoftShadow { anchors.fill: parent; blur: 16; drop: 4; color: "#40000000" }
        AppText {
            id: label

            anchors.verticalCenter: parent.verticalCenter
            x: 16
            width: parent.width - 32
            text: Notices.text
            color: "#FFFFFF"
            font.weight: Font.Medium
        }
        TapHandler { onTapped: Notices.hide() }
        transform: Translate { id: shift }
    }

    NumberAnimation {
        id: moveIn

        target: shift
        property: "y"
        from: 48
        to: 0
        duration: 220
        easing.type: Easing.OutCubic
    }
    Connections {
        target: Notices
        function onShown() { moveIn.restart() }
    }
}
