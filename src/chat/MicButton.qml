import QtQuick
import Tavu.Room
import Tavu.Ui

// Shows the user's place on the stage. A click asks for the microphone or gives it back.
Pressable {
    id: button

    readonly property Floor floor: RoomController.floor
    // On the stage, the microphone can be Closed until the user opens it, Paused by him, or Stuck: it hasn't opened in
    // spite of many attempts.
    readonly property var look: {
        switch (floor.micState) {
        case Floor.Muted: return Theme.isDarkTheme ? {icon: "mic", color: "#FFCDD2", ground: "#8E2A2A", tip: "chat.mic.muted"}
                                                   : {icon: "mic", color: "#D32F2F", ground: "#FFCDD2", tip: "chat.mic.muted"}
        case Floor.Closed: return {icon: "mic", color: "#FFFFFF", ground: "#F57C00", tip: "chat.mic.open"}
        case Floor.Stuck: return {icon: "mic", color: "#FFFFFF", ground: "#F57C00", tip: "chat.mic.leave"}
        case Floor.Paused: return {icon: "mic-off", color: "#FFFFFF", ground: "#F57C00", tip: "chat.mic.open"}
        case Floor.Opening: return Theme.isDarkTheme ? {icon: "mic", color: "#81C784", ground: "#24502A", tip: "chat.mic.opening"}
                                                     : {icon: "mic", color: "#388E3C", ground: "#C8E6C9", tip: "chat.mic.opening"}
        case Floor.Open: return {icon: "mic", color: "#FFFFFF", ground: "#388E3C", tip: "chat.mic.leave"}
        case Floor.Queued: return {icon: "back-hand", color: "#FFFFFF", ground: "#FF8F00", tip: "chat.mic.withdraw"}
        default: return Theme.isDarkTheme ? {icon: "mic", color: "#BDBDBD", ground: "#3D3D3D", tip: "chat.mic.ask"}
                                          : {icon: "mic", color: "#616161", ground: "#E0E0E0", tip: "chat.mic.ask"}
        }
    }

    costsNothing: floor.micState === Floor.Open // whoever is heard can always end that
    text: Tr.t(look.tip)
    radius: 18
    opacity: floor.isRequesting ? 0.6 : 1
    onClicked: floor.pressMicButton()

    component Badge: Rectangle {
        property alias icon: glyph.icon
        property alias iconSize: glyph.size
        property alias text: label.text

        width: 18
        height: 18
        radius: 9
        y: -4
        border.width: 1.5
        border.color: "#FFFFFF"

        AppIcon { id: glyph; anchors.centerIn: parent; color: "#FFFFFF" }
        AppText { id: label; anchors.centerIn: parent; color: "#FFFFFF"; font.pixelSize: 10; font.weight: Font.Bold }
    }

    contentItem: Item {
        implicitWidth: 44
        implicitHeight: 44

        AppIcon { anchors.centerIn: parent; icon: button.look.icon; size: 24; color: button.look.color }
    }
    background: Rectangle {
        radius: 22
        color: Theme.blend(button.look.ground, "#000000", button.down ? 0.16 : button.hovered ? 0.08 : 0)

        SoftShadow { anchors.fill: parent; radius: 22; blur: 4; drop: 1 }
    }

    Badge {
        x: 30
        visible: button.floor.micState === Floor.Muted
        color: Theme.dangerColor
        icon: "block"
        iconSize: 10
    }
    Badge {
        x: 30
        visible: button.floor.micState === Floor.Queued
        color: Theme.dangerColor
        text: button.floor.queuePosition
    }
    Badge {
        x: -4
        visible: button.floor.micState === Floor.Open && button.floor.hasSeveralSpeakers
        color: "#2196F3"
        icon: "group"
        iconSize: 10
    }
    AppToolTip { control: button; text: button.text }
}
