import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

T.Slider {
    id: slider

    implicitWidth: 200
    implicitHeight: 40
    hoverEnabled: true

    background: Rectangle {
        x: slider.leftPadding
        y: (slider.height - height) / 2
        width: slider.availableWidth
        height: 4
        radius: 2
        color: Theme.tint(Theme.primaryColor, 0.25)

        Rectangle {
            x: slider.mirrored ? parent.width - width : 0
            width: slider.position * parent.width
            height: parent.height
            radius: 2
            color: Theme.primaryColor
        }
    }
    handle: Rectangle {
        x: slider.leftPadding + slider.visualPosition * (slider.availableWidth - width)
        y: (slider.height - height) / 2
        width: 20
        height: 20
        radius: 10
        color: Theme.primaryColor
        scale: slider.pressed ? 1.2 : 1
        Behavior on scale { NumberAnimation { duration: 100 } }

        FocusRing { control: slider; radius: 14 }
    }
}
