import QtQuick
import Tavu.Activities
import Tavu.Ui

// The minimised games. A click restores them. They begin at the right edge, halfway down: the hints come at the top, the
// newest messages at the bottom, and the others' pictures are at the left.
FloatingItem {
    id: bubble

    required property color accent
    required property color ink

    start: parent ? Qt.point(parent.width - width - 16, Math.round((parent.height - height) / 2)) : Qt.point(0, 0)
    width: 56
    height: 56

    Pressable {
        anchors.fill: parent
        radius: width / 2
        text: Tr.t("games.restore")
        onClicked: Games.restoreGamesPanel()

        background: GradientBox {
            radius: width / 2
            colors: [bubble.accent, Theme.blend(bubble.accent, "#000000", 0.25)]
            borderColor: Theme.tint(bubble.ink, bubble.isDragged ? 0.9 : 0.4)
            borderWidth: 2
        }
        contentItem: Item {
            AppIcon { anchors.centerIn: parent; icon: "sports-esports"; size: 28; color: bubble.ink }
        }
    }
    GamesButton {
        anchors.right: parent.right
        anchors.top: parent.top
        anchors.margins: -6
        width: 24
        height: 24
        radius: 12
        visible: !bubble.isDragged
        color: "#FFFFFF"
        ground: "#D32F2F"
        icon.name: "close"
        iconSize: 14
        text: Tr.t("common.close")
        onClicked: Games.closeGamesPanel()
    }
}
