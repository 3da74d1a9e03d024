import QtQuick
import QtQuick.Templates as T
import Tavu.Room
import Tavu.RoomScreen
import Tavu.Ui

// The state of somebody's microphone. Hidden while he has none.
T.Control {
    id: indicator

    required property participantView participant
    required property color ground // the colour behind an open microphone
    readonly property int sign: ParticipantLook.micSign(participant)
    readonly property var look: {
        switch (sign) {
        case ParticipantLook.MicInTransition:
            return {icon: "sync", color: "#1976D2", ground: "#1F2196F3", tip: "participants.mic_transition"}
        case ParticipantLook.MicStuck:
            return {icon: "mic-off", color: "#EF6C00", ground: "#26FF9800", tip: "participants.mic_stuck"}
        case ParticipantLook.MicPaused:
            return {icon: "mic-off", color: "#FF5722", ground: "#26FF5722", tip: ""}
        case ParticipantLook.MicOpen:
            return {icon: "mic", color: "#D966BB6A", ground: ground, tip: ""}
        default:
            return {icon: "mic", color: Theme.successColor, ground: ground, tip: ""}
        }
    }

    visible: sign !== ParticipantLook.NoMic
    implicitWidth: 32
    implicitHeight: 32
    hoverEnabled: true
    background: Rectangle { radius: 6; color: indicator.look.ground }
    contentItem: AppIcon {
        icon: indicator.look.icon
        size: 24
        color: indicator.look.color
    }

    AppToolTip { control: indicator; text: indicator.look.tip ? Tr.t(indicator.look.tip) : "" }
}
