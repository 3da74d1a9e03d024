import QtQuick
import Tavu.Activities
import Tavu.Ui

// The title bar of the games' window. Dragging it moves the window.
GradientBox {
    id: bar

    required property color accent
    required property color ink

    signal reloadWanted

    height: 44
    flatBottom: true
    direction: GradientBox.Horizontal
    colors: [accent, Theme.blend(accent, "#000000", 0.2)]

    MouseArea { anchors.fill: parent } // without this, clicks would pass through the bar to what lies below
    Row {
        id: buttons

        x: 6
        anchors.verticalCenter: parent.verticalCenter
        spacing: 4

        GamesButton {
            color: "#FFFFFF"
            ground: "#D32F2F"
            icon.name: "close"
            text: Tr.t("common.close")
            onClicked: Games.closeGamesPanel()
        }
        GamesButton {
            color: bar.ink
            icon.name: "remove"
            text: Tr.t("games.minimize")
            onClicked: Games.minimizeGamesPanel()
        }
        GamesButton {
            color: bar.ink
            costsNothing: true
            icon.name: Games.isMaximized ? "fullscreen-exit" : "fullscreen"
            text: Tr.t(Games.isMaximized ? "room.camera.window_tooltip" : "room.camera.fill_tooltip")
            onClicked: Games.toggleMaximized()
        }
    }
    Row {
        id: title

        readonly property real start: buttons.x + buttons.width + 8
        readonly property real end: reload.x - 8

        x: Math.max(start, Math.min((parent.width - width) / 2, end - width))
        anchors.verticalCenter: parent.verticalCenter
        spacing: 8

        AppIcon { id: sign; anchors.verticalCenter: parent.verticalCenter; icon: "sports-esports"; size: 22; color: bar.ink }
        AppText {
            anchors.verticalCenter: parent.verticalCenter
            width: Math.max(0, Math.min(implicitWidth, title.end - title.start - sign.width - title.spacing))
            text: Tr.t("room.drawer.games_title")
            look: Theme.titleMedium
            font.weight: Font.Bold
            color: bar.ink
            wrapMode: Text.NoWrap
        }
    }
    GamesButton {
        id: reload

        anchors.right: parent.right
        anchors.rightMargin: 6
        anchors.verticalCenter: parent.verticalCenter
        color: bar.ink
        icon.name: "refresh"
        text: Tr.t("games.reload")
        onClicked: bar.reloadWanted()
    }
}
