import QtQuick
import Tavu.Ui

// The start-up picture; it fills its place.
Rectangle {
    color: Theme.isDarkTheme ? "#121212" : "#FFFFFF"

    Image {
        id: picture

        anchors.fill: parent
        fillMode: Image.PreserveAspectFit
        mipmap: true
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
