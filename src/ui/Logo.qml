import QtQuick
import Tavu.Ui

// The service's own logo where it has one, else ours. Set its height.
Item {
    id: logo

    property url address
    readonly property Image picture: own.status === Image.Ready ? own : built

    implicitHeight: 36
    implicitWidth: picture.implicitHeight > 0 ? height * picture.implicitWidth / picture.implicitHeight : height

    Image {
        id: built

        anchors.fill: parent
        sourceSize.height: Math.ceil(height)
        visible: logo.picture === built
        source: Assets.url("images/logo-primary.png")
        fillMode: Image.PreserveAspectFit
        mipmap: true
    }
    Image {
        id: own

        anchors.fill: parent
        sourceSize.height: Math.ceil(height)
        visible: logo.picture === own
        source: logo.address
        fillMode: Image.PreserveAspectFit
        mipmap: true
    }
    AppIcon {
        anchors.centerIn: parent
        visible: built.status !== Image.Ready && own.status !== Image.Ready
        icon: "graphic-eq"
        size: parent.height
        color: Theme.primaryColor
    }
}
