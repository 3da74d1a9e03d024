import QtQuick
import Tavu.Ui

// The flag of a country by its two letters; the letters themselves where there is none, a globe for "XX".
Item {
    id: flag

    property string code
    property color color: Theme.secondaryTextColor // of the letters
    readonly property bool isGlobe: code.toUpperCase() === "XX"

    implicitWidth: 30
    implicitHeight: 20
    Accessible.ignored: true

    Image {
        id: picture

        anchors.fill: parent
        sourceSize.width: Math.ceil(width)
        fillMode: Image.PreserveAspectFit
        source: !flag.isGlobe && /^[A-Za-z]{2}$/.test(flag.code) ? Assets.url("flags/" + flag.code.toUpperCase() + ".svg") : ""
    }
    Text {
        anchors.centerIn: parent
        visible: picture.status !== Image.Ready && !flag.isGlobe
        text: flag.code.toUpperCase()
        font.family: Theme.fontFamily
        font.pixelSize: 10
        font.weight: Font.ExtraBold
        color: flag.color
        textFormat: Text.PlainText
    }
    AppIcon {
        anchors.centerIn: parent
        visible: flag.isGlobe
        icon: "public"
        size: flag.height * 0.9
        color: Theme.isDarkTheme ? "#66BB6A" : "#1B5E20"
    }
}
