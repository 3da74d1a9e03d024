import QtQuick
import Tavu.Room
import Tavu.RoomScreen
import Tavu.Ui

// Somebody's picture in his row. It glows while he can be heard.
Loader {
    id: avatar

    required property participantView participant
    property bool isIgnored: false

    sourceComponent: isIgnored && !participant.isLocal ? ignored : picture

    Component {
        id: picture

        FramedAvatar {
            source: avatar.participant.avatarUrl
            name: avatar.participant.name
            accountType: avatar.participant.accountType
            fill: ParticipantLook.avatarFill(avatar.participant)
            glow: avatar.participant.micLive ? "#804CAF50" : ring.glow // `ring` is the frame's
        }
    }
    Component {
        id: ignored

        IgnoredUserPlaceholder { radius: 14 }
    }
}
