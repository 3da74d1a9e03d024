import QtQuick
import Tavu.Ui

// The start-up picture; it fills its place.
Rectangle {
    id: splash

    color: Theme.isDarkTheme ? "#121212" : "#FFFFFF"

    // The picture belongs into the middle of the largest square that fits in, and was drawn for one of 1024 pixels.
    Image {
        id: picture

        readonly property real part: Math.min(splash.width, splash.height) / 1024

        anchors.centerIn: parent
        anchors.alignWhenCentered: false
        width: sourceSize.width * part
        height: sourceSize.height * part
        mipmap: true
        cache: false // it is shown once
        source: Assets.url("splash/splash.png")
    }
    AppIcon {
        anchors.centerIn: parent
        visible: picture.status === Image.Null || picture.status === Image.Error
        icon: "image"
        size: 72
        color: Theme.primaryColor
    }
}
