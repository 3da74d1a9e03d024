import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

T.CheckBox {
    id: box

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Math.max(40, implicitContentHeight + topPadding + bottomPadding)
    padding: 8
    spacing: 12
    hoverEnabled: true

    indicator: Rectangle {
        x: box.mirrored ? box.width - width - box.rightPadding : box.leftPadding
        anchors.verticalCenter: parent ? parent.verticalCenter : undefined
        width: 20
        height: 20
        radius: 5
        color: box.checked ? Theme.primaryColor : "transparent"
        border.width: box.checked ? 0 : 2
        border.color: box.hovered ? Theme.primaryColor : Theme.secondaryGrey
        Behavior on color { ColorAnimation { duration: 100 } }

        AppIcon {
            anchors.centerIn: parent
            visible: box.checked
            icon: "check"
            size: 18
            color: Theme.themeAccentColor
        }
        FocusRing { control: box; radius: 8 }
    }

    contentItem: AppText {
        leftPadding: box.mirrored ? 0 : box.indicator.width + box.spacing
        rightPadding: box.mirrored ? box.indicator.width + box.spacing : 0
        text: box.text
        verticalAlignment: Text.AlignVCenter
    }
}
