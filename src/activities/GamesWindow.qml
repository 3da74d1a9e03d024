import QtQuick
import Tavu.Activities
import Tavu.Ui

// The games' page with a title bar. The user moves the window by the bar and resizes it by its lower corners.
FloatingItem {
    id: frame

    required property color accent
    required property color ink
    readonly property bool isFull: Games.isMaximized
    readonly property size area: parent ? Qt.size(parent.width, parent.height) : Qt.size(0, 0)
    property size chosen: Qt.size(0.95 * area.width, 0.85 * area.height) // the size that the user has chosen
    readonly property size inArea: fit(chosen)

    // Keeps a size at or above 200 by 200, but never larger than the room.
    function fit(wanted: size): size {
        return Qt.size(Math.round(Math.min(Math.max(200, wanted.width), area.width - 8)),
                       Math.round(Math.min(Math.max(200, wanted.height), area.height - 8)))
    }

    start: Qt.point(Math.round((area.width - inArea.width) / 2), Math.round((area.height - inArea.height) / 2))
    margin: isFull ? 0 : 2
    width: isFull ? area.width : inArea.width
    height: isFull ? area.height : inArea.height
    handle: bar
    draggable: !isFull
    Component.onCompleted: place = start // fixes the position, so that it no longer follows the window's size

    component Grip: Item {
        id: grip

        property bool isLeft: false
        property rect from
        readonly property alias isHeld: drag.active

        anchors.bottom: parent.bottom
        width: 32
        height: 32
        visible: !frame.isFull

        AppIcon {
            x: grip.isLeft ? 2 : parent.width - width - 2
            y: parent.height - height - 2
            icon: "drag-handle"
            size: 16
            rotation: grip.isLeft ? 45 : -45
            color: Theme.tint("#FFFFFF", grip.isHeld || hover.containsMouse ? 0.9 : 0.4)
        }
        MouseArea {
            id: hover

            anchors.fill: parent
            hoverEnabled: true
            cursorShape: grip.isLeft ? Qt.SizeBDiagCursor : Qt.SizeFDiagCursor
        }
        DragHandler {
            id: drag

            target: null
            dragThreshold: 0
            onActiveChanged: if (active) grip.from = Qt.rect(frame.x, frame.y, frame.width, frame.height)
            onActiveTranslationChanged: {
                if (!active)
                    return
                const wider = grip.isLeft ? -activeTranslation.x : activeTranslation.x
                frame.chosen = frame.fit(Qt.size(grip.from.width + wider, grip.from.height + activeTranslation.y))
                if (grip.isLeft) // the opposite side must not move
                    frame.place = Qt.point(grip.from.right - frame.width, grip.from.y)
            }
        }
    }

    SoftShadow {
        anchors.fill: parent
        visible: !frame.isFull
        radius: 12
        blur: 24
        drop: 8
        color: "#73000000"
    }
    Rectangle {
        anchors.fill: parent
        radius: bar.radius
        color: "#1A1A2E"
    }
    Cover { anchors.fill: parent } // stops what moves below
    MouseArea { // keeps the drag from reaching what lies below
        anchors.fill: parent
        hoverEnabled: true
        acceptedButtons: Qt.AllButtons
        onWheel: wheel => wheel.accepted = true
    }
    GamesBar {
        id: bar

        width: parent.width
        radius: frame.isFull ? 0 : 12
        accent: frame.accent
        ink: frame.ink
        onReloadWanted: page.wanted()
    }
    Rectangle {
        anchors.fill: page
        color: Theme.themePageBackgroundColor
    }
    WebPlace {
        id: page

        anchors.fill: parent
        anchors.topMargin: bar.height
        anchors.bottomMargin: frame.isFull ? 0 : 14
        view: "qrc:/qt/qml/Tavu/Activities/GamePage.qml"
        failure: Tr.t("games.load_failed")
        accent: Theme.distinct(frame.accent)
        onWanted: show({ address: Games.gameUrlWithCacheBuster() })
    }
    Rectangle {
        readonly property bool isHeld: frame.isDragged || left.isHeld || right.isHeld

        anchors.fill: parent
        visible: !frame.isFull
        radius: bar.radius
        color: "transparent"
        border.width: isHeld ? 2 : 1
        border.color: isHeld ? Theme.distinct(frame.accent) : "#33FFFFFF"
    }
    Grip { id: left; isLeft: true }
    Grip { id: right; anchors.right: parent.right }
}
