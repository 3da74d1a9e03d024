import QtQuick
import Tavu.Gifts
import Tavu.Ui

// The first has a moving badge, the second and third a medal, and everybody else a plain number.
Item {
    id: badge

    required property rankedGiver person
    readonly property rankColors colors: person.colors

    implicitWidth: face.implicitWidth
    implicitHeight: face.implicitHeight

    SoftShadow {
        anchors.fill: parent
        anchors.margins: badge.person.rank === 1 ? 10 : 0
        visible: badge.person.isOnPodium
        radius: width / 2
        blur: 20
        drop: 8
        color: Theme.tint(badge.colors.glow, 0.55)
    }
    Loader {
        id: face

        sourceComponent: badge.person.rank === 1 ? first : badge.person.isOnPodium ? medal : mark
    }
    Component {
        id: first

        Picture {
            implicitWidth: 58
            implicitHeight: 58
            asset: "lottie/first_place_badge.json"
            moves: true
            cover: false
        }
    }
    Component {
        id: medal

        HexagonBadge {
            implicitWidth: 48
            implicitHeight: 54
            colors: badge.colors.medal

            AppText {
                anchors.centerIn: parent
                text: badge.person.rank
                font.pixelSize: 18
                font.weight: Font.Black
                color: "#FFFFFF"
                style: Text.Raised
                styleColor: "#66000000"
            }
        }
    }
    Component {
        id: mark

        Rectangle {
            implicitWidth: 36
            implicitHeight: 36
            radius: 18
            color: "#14FFFFFF"
            border.width: 2
            border.color: Theme.tint(badge.colors.accent, 0.75)

            AppText {
                anchors.centerIn: parent
                text: badge.person.rank
                font.pixelSize: 14
                font.weight: Font.Black
                color: badge.colors.accent
            }
        }
    }
}
