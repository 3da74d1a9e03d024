import QtQuick
import Tavu.Ui

// The flag of a country by its two letters; the letters themselves where there is none.
Item {
    id: flag

    property string code

    implicitWidth: 30
    implicitHeight: 20
    Accessible.ignored: true

    Image {
        id: picture

        anchors.fill: parent
        sourceSize.width: Math.ceil(width)
        fillMode: Image.PreserveAspectFit
        source: /^[A-Za-z]{2}$/.test(flag.code) ? Assets.url("flags/" + flag.code.toUpperCase() + ".svg") : ""
    }
    Text {
        anchors.centerIn: parent
        visible: picture.status !== Image.Ready
        text: flag.code.toUpperCase()
        font.family: Theme.fontFamily
        font.pixelSize: 10
        font.weight: Font.ExtraBold
        color: Theme.secondaryTextColor
        textFormat: Text.PlainText
    }
}
