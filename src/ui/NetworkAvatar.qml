import QtQuick
import Tavu.Ui

// A square picture that is tried again when it can't be loaded. After the last try, a click starts anew.
Item {
    id: avatar

    property string url
    property string asset
    property real size: 40
    property bool plainPlaceholder: false // a still grey box while it loads, and no fade: for long lists
    property bool cover: true
    property real radius: 0
    property color accent: Avatars.color(0) // of the figure that is shown without a picture

    implicitWidth: size
    implicitHeight: size

    Picture {
        id: picture

        anchors.fill: parent
        anchors.margins: avatar.cover ? 0 : avatar.size * 0.1
        address: avatar.url
        asset: avatar.asset
        cover: avatar.cover
        radius: avatar.radius
        retries: avatar.url ? 4 : 0
        largest: 512
    }
    Loader {
        anchors.fill: parent
        active: opacity > 0
        opacity: picture.status === Picture.Ready ? 0 : 1
        Behavior on opacity {
            enabled: !avatar.plainPlaceholder && picture.status === Picture.Ready

            NumberAnimation { duration: 200 }
        }
        sourceComponent: picture.status === Picture.Loading ? waiting : missing
    }
    Component {
        id: waiting

        Rectangle {
            radius: avatar.radius
            color: Theme.isDarkTheme ? "#3D3D3D" : "#E0E0E0"
            opacity: avatar.plainPlaceholder ? 1 : 0.5 + 0.5 * pulse.strength

            AppIcon {
                anchors.centerIn: parent
                icon: "person"
                size: avatar.size * 0.4
                color: Theme.isDarkTheme ? "#616161" : "#BDBDBD"
            }
            Pulse { id: pulse; anchors.fill: parent; rise: 700; tires: true; visible: !avatar.plainPlaceholder }
        }
    }
    Component {
        id: missing

        PersonPlaceholder {
            radius: avatar.radius
            accent: avatar.accent

            TapHandler {
                enabled: avatar.url !== ""
                onTapped: picture.retry()
            }
        }
    }
}
