import QtQuick
import Tavu.Ui

// Somebody's picture, or the first letter of his name, in a ring that tells the type of his account. It may glow.
Item {
    id: frame

    required property string source
    required property string name
    required property string accountType // "P" premium, "R" registered
    property real size: 48
    property real radius: 14
    property real ringWidth: 2.5
    property color fill: Theme.primaryColor // behind the letter
    property color glow: ring.glow
    readonly property real inner: size - (ring.colors.length ? 2 * ringWidth : 0)
    readonly property real innerRadius: Math.max(0, radius - (size - inner) / 2)
    readonly property var ring: {
        switch (accountType) {
        case "P": return {colors: ["#FFD700", "#FFA500", "#FFD700"], glow: "#73FFD700"}
        case "R": return {colors: ["#42A5F5", "#FFFFFF", "#42A5F5"], glow: "#5942A5F5"}
        default: return {colors: [], glow: "transparent"}
        }
    }

    implicitWidth: size
    implicitHeight: size

    SoftShadow {
        anchors.fill: parent
        visible: frame.glow.a > 0
        color: frame.glow
        radius: frame.radius
        blur: 9
        drop: 0
    }
    Loader {
        anchors.fill: parent
        active: frame.ring.colors.length > 0
        sourceComponent: GradientBox { colors: frame.ring.colors; radius: frame.radius }
    }
    Loader {
        anchors.centerIn: parent
        sourceComponent: Avatars.isPicture(frame.source) ? picture : letter
    }
    Component {
        id: picture

        AvatarImage { source: frame.source; size: frame.inner; radius: frame.innerRadius }
    }
    Component {
        id: letter

        Rectangle {
            implicitWidth: frame.inner
            implicitHeight: frame.inner
            radius: frame.innerRadius
            color: frame.fill

            AppText {
                anchors.centerIn: parent
                text: Avatars.nameInitial(frame.name)
                font.pixelSize: frame.size * 0.375
                font.weight: Font.Bold
                color: "#FFFFFF"
            }
        }
    }
}
