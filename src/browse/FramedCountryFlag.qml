import QtQuick
import Tavu.Browse
import Tavu.Ui

// A country's flag in a white frame. Without a code it shows the service's picture for rooms, and stands for all
// countries.
Rectangle {
    id: frame

    required property string code
    required property color accent
    property real inset: 4
    property real iconSize: 19

    implicitWidth: 48
    implicitHeight: 33
    radius: 10
    color: "#FFFFFF"
    border.width: 1.5
    border.color: "#F2FFFFFF"

    SoftShadow { anchors.fill: parent; radius: 10; color: "#24000000"; blur: 8 }

    CountryFlag {
        anchors.fill: parent
        anchors.margins: frame.inset
        code: frame.code
        color: frame.accent
    }
    GradientBox {
        anchors.fill: parent
        anchors.margins: frame.inset
        visible: frame.code === ""
        direction: GradientBox.Horizontal
        colors: [Theme.tint(frame.accent, 0.16), Theme.tint(frame.accent, 0.06)]
        radius: 5

        RoomsPicture {
            anchors.centerIn: parent
            width: frame.iconSize + 6
            height: width
            color: frame.accent
        }
    }
}
