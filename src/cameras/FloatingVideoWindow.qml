import QtQuick
import Tavu.Cameras
import Tavu.Ui

// A camera in a small window over the room: it can be dragged, enlarged in steps, and fill the room.
FloatingItem {
    id: frame

    property string identity // of its owner; without one it is the user's own
    property string name
    property bool mirrored: false
    property bool canFlip: false
    property int viewerCount: 0
    property bool isInterrupted: false
    property int step: 1 // which of the three sizes it has, from 0
    readonly property bool isLargest: step === 2
    property bool isMaximized: false
    readonly property bool isLocal: identity === ""
    readonly property string label: isLocal ? Tr.t("common.you") : name
    property real windowWidth: [120, 180, 240][step]
    // It always ends above the place where people write. In low windows the smaller sizes shrink for that, and the
    // largest moves up.
    readonly property real usedAbove: isLargest ? 0 : start.y - margin
    readonly property real freeHeight: parent ? parent.height - takenAbove - takenBelow - 2 * margin - usedAbove : 0
    readonly property real shownWidth: Math.min(windowWidth, Math.max(90, freeHeight * 3 / 4))

    signal closed
    signal flipped
    signal viewersWanted
    signal touched

    draggable: !isMaximized
    footHeight: isMaximized ? 80 : 40
    width: isMaximized && parent ? parent.width : shownWidth
    height: isMaximized && parent ? parent.height : shownWidth * 4 / 3
    x: isMaximized ? 0 : inside(place).x
    y: isMaximized ? 0 : inside(place).y
    Behavior on windowWidth { NumberAnimation { duration: 200 } }
    onIsMaximizedChanged: touched()
    Accessible.role: Accessible.Graphic
    Accessible.name: label

    Shortcut {
        sequences: [StandardKey.Cancel]
        enabled: frame.isMaximized
        onActivated: frame.isMaximized = false
    }
    // Also keeps clicks from reaching what is below the window.
    MouseArea {
        anchors.fill: parent
        onPressed: frame.touched()
        onClicked: frame.isMaximized = false
        onDoubleClicked: frame.isMaximized = true
        onWheel: wheel => wheel.accepted = true
    }
    Rectangle {
        anchors.fill: parent
        radius: picture.radius
        color: "#000000"

        SoftShadow {
            anchors.fill: parent
            visible: !frame.isMaximized
            radius: 12
            blur: 10
            drop: 4
            color: Theme.overlayShadeColor
        }
    }
    CameraPicture {
        id: picture

        anchors.fill: parent
        identity: frame.identity
        mirrored: frame.mirrored
        radius: frame.isMaximized ? 0 : 12
        opacity: frame.isInterrupted ? 0.4 : 1
    }
    BusyIndicator {
        anchors.centerIn: parent
        width: 28
        height: 28
        visible: frame.isInterrupted
        color: "#FFFFFF"
    }
    Loader {
        anchors.fill: parent
        active: frame.isMaximized
        sourceComponent: MaximizedVideoView {
            title: frame.label
            isLocal: frame.isLocal
            canFlip: frame.canFlip
            viewerCount: frame.viewerCount
            onClosed: frame.closed()
            onFlipped: frame.flipped()
            onViewersWanted: frame.viewersWanted()
            onMinimized: frame.isMaximized = false
        }
    }
    Item {
        anchors.fill: parent
        visible: !frame.isMaximized

        GradientBox {
            anchors.bottom: parent.bottom
            width: parent.width
            height: 40
            radius: 12
            colors: ["#00000000", "#B3000000"]
            direction: GradientBox.Vertical
        }
        Rectangle {
            anchors.fill: parent
            radius: 12
            color: "transparent"
            border.width: frame.isDragged ? 2 : 1
            border.color: frame.isDragged ? "#2196F3" : "#4DFFFFFF"
        }
        Rectangle {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 4
            width: 30
            height: 4
            radius: 2
            visible: frame.isDragged
            color: "#99FFFFFF"
        }
    }
    Item {
        anchors.fill: parent
        visible: !frame.isMaximized && !frame.isDragged

        VideoWindowButton {
            x: 4
            y: 4
            diameter: 24
            iconSize: 14
            icon.name: "fullscreen"
            text: Tr.t("room.camera.fill_tooltip")
            onClicked: frame.isMaximized = true
        }
        VideoWindowButton {
            x: parent.width - width - 4
            y: 4
            diameter: 24
            iconSize: 14
            icon.name: "close"
            text: frame.isLocal ? Tr.t("room.camera.off_tooltip") : Tr.t("room.camera.stop_tooltip")
            onClicked: frame.closed()
        }
        Pressable {
            x: 32
            y: 4
            height: 24
            visible: frame.isLocal
            text: Tr.t("room.camera.viewers_tooltip")
            horizontalPadding: 6
            radius: 12
            onClicked: frame.viewersWanted()

            contentItem: Row {
                spacing: 4

                AppIcon {
                    anchors.verticalCenter: parent.verticalCenter
                    icon: "visibility"
                    size: 14
                    color: "#FFFFFF"
                }
                AppText {
                    anchors.verticalCenter: parent.verticalCenter
                    visible: frame.viewerCount > 0
                    text: frame.viewerCount
                    color: "#FFFFFF"
                    font.pixelSize: 11
                    font.weight: Font.DemiBold
                }
            }
            background: Rectangle { radius: 12; color: "#8A000000"; border.color: "#4DFFFFFF" }
        }
        VideoWindowButton {
            x: 6
            y: parent.height - height - 6
            diameter: 28
            costsNothing: true
            icon.name: frame.isLargest ? "zoom-in-map" : "zoom-out-map"
            text: frame.isLargest ? Tr.t("room.camera.smaller_tooltip") : Tr.t("room.camera.larger_tooltip")
            onClicked: frame.step = (frame.step + 1) % 3
        }
        Rectangle {
            x: parent.width - width - (frame.canFlip ? 40 : 6)
            y: parent.height - height - 6
            width: title.width + 12
            height: title.height + 4
            radius: 8
            visible: title.text !== ""
            color: "#8A000000"

            AppText {
                id: title

                anchors.centerIn: parent
                width: Math.min(implicitWidth, frame.shownWidth - 80)
                text: frame.label
                color: "#FFFFFF"
                font.pixelSize: 10
                font.weight: Font.Medium
                maximumLineCount: 1
            }
        }
        VideoWindowButton {
            x: parent.width - width - 6
            y: parent.height - height - 6
            visible: frame.canFlip
            diameter: 28
            ground: "#CC2196F3"
            icon.name: "cameraswitch"
            text: Tr.t("room.camera.flip_tooltip")
            onClicked: frame.flipped()
        }
    }
}
