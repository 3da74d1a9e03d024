import QtQuick
import Tavu.Room
import Tavu.RoomScreen
import Tavu.Ui

// The row of one person in the room: his name and picture, and what he is doing. Agreed: it is laid out from left
// to right in every language.
Item {
    id: tile

    required property participantView participant
    property bool severalSpeakers: false
    property bool isIgnored: false
    readonly property bool isPremium: participant.isPremium
    readonly property int nameBackground: isPremium ? Avatars.nameBackground(participant.nameBackground) : 0
    readonly property color boxGround: isPremium ? "#FFFFFF" : "transparent"
    readonly property bool isHighlighted: ParticipantLook.isHighlighted(participant, severalSpeakers)

    implicitHeight: 72
    Pointer.onMenuAsked: at => PeopleMenus.openMenuAt(tile, tile.participant, at)
    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true

    Rectangle {
        anchors.fill: parent
        radius: 12
        color: Theme.isDarkTheme ? "#3D3D3D" : Theme.themeForegroundColor

        SoftShadow {
            anchors.fill: parent
            radius: 12
            blur: tile.isHighlighted ? 10 : 4
            drop: tile.isHighlighted ? 3 : 1
        }
    }
    Loader {
        anchors.fill: parent
        active: tile.nameBackground > 0
        sourceComponent: NameBackground { number: tile.nameBackground; radius: 12 }
    }
    Pressable {
        id: person

        anchors.fill: parent
        radius: 12
        ringGap: -2
        shrink: 0.99
        text: tile.participant.name
        onClicked: PeopleMenus.onParticipantTileTap(tile, tile.participant)
        background: Rectangle {
            width: tile.width
            radius: 12
            color: Theme.tint("#2196F3", person.down ? 0.2 : person.hovered ? 0.08 : 0)
        }

        ParticipantAvatar {
            id: avatar

            x: 12
            anchors.verticalCenter: parent.verticalCenter
            participant: tile.participant
            isIgnored: tile.isIgnored

            component Badge: Rectangle {
                property alias icon: glyph.icon

                z: 1
                width: 18
                height: 18
                radius: 9
                border.width: 2
                border.color: "#FFFFFF"

                AppIcon { id: glyph; anchors.centerIn: parent; size: 10; color: "#FFFFFF" }
            }

            Badge {
                x: 34
                y: 34
                visible: tile.participant.status !== ""
                color: OwnStatus.color(tile.participant.status)
                icon: OwnStatus.icon(tile.participant.status)
            }
            Badge {
                x: 34
                y: -4
                visible: tile.participant.roomAudioOff
                color: Theme.dangerColor
                icon: "volume-off"
            }
        }
        Column {
            anchors.left: avatar.right
            anchors.leftMargin: 12
            anchors.right: parent.right
            anchors.rightMargin: signs.width + 16
            anchors.verticalCenter: parent.verticalCenter
            spacing: 2

            AppText {
                readonly property color roleColor: ParticipantLook.nameColor(tile.participant)

                width: parent.width
                text: tile.participant.name
                look: Theme.titleLarge
                font.weight: ParticipantLook.isNameBold(tile.participant) ? Font.Bold : Font.Normal
                color: roleColor.valid ? roleColor : Theme.isDarkTheme ? "#E0E0E0" : "#DD000000"
                maximumLineCount: 1
            }
            AppText {
                width: parent.width
                visible: tile.isPremium && text !== ""
                text: tile.participant.mood
                color: Theme.adaptiveGreyTextColor
                maximumLineCount: 1
            }
        }
    }
    Row {
        id: signs

        anchors.right: parent.right
        anchors.rightMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        anchors.verticalCenterOffset: tile.participant.isReseller ? -8 : 0 // above the label in the corner
        spacing: 4

        component Sign: IndicatorBox { anchors.verticalCenter: parent.verticalCenter }

        Sign {
            visible: tile.participant.chatMuted
            icon: "speaker-notes-off"
            accent: Theme.dangerColor
            text: Tr.t("participants.muted.chat")
        }
        Sign {
            visible: tile.participant.micMuted
            icon: "mic-off"
            accent: Theme.dangerColor
            text: Tr.t("participants.muted.mic")
        }
        Sign {
            visible: tile.participant.cameraMuted
            icon: "videocam-off"
            accent: Theme.dangerColor
            text: Tr.t("participants.muted.camera")
        }
        Sign {
            visible: tile.participant.privateMuted
            icon: "mail-lock"
            accent: Theme.isDarkTheme ? "#BA68C8" : "#6A1B9A"
            text: Tr.t("participants.muted.private")
        }
        Sign {
            visible: tile.participant.cameraOn
            icon: "videocam"
            accent: "#2196F3"
            iconSize: tile.nameBackground > 0 ? 20 : 16
            color: tile.isPremium ? "#FFFFFF" : "#1A2196F3"

            Pressable {
                anchors.fill: parent
                anchors.margins: -6 // makes the small icon easier to hit
                focusPolicy: Qt.NoFocus // the person's menu offers the same
                text: Tr.t("participants.quick.camera")
                onClicked: Openers.open("member_camera", {identity: tile.participant.identity, name: tile.participant.name})
            }
        }
        MicIndicator {
            anchors.verticalCenter: parent.verticalCenter
            participant: tile.participant
            ground: tile.boxGround
        }
        Sign { // raises his hand
            visible: tile.participant.isInQueue
            icon: "back-hand"
            accent: tile.isPremium ? "#FF9800" : "#F57C00"
            iconSize: 24
            color: tile.boxGround
        }
    }
    RegistrationMark {
        x: 4
        y: 4
        visible: tile.participant.isRegistered
        premium: tile.isPremium
    }
    AmbassadorLabel {
        anchors.right: parent.right
        anchors.bottom: parent.bottom
        anchors.margins: 4
        visible: tile.participant.isReseller
    }
    Rectangle {
        anchors.fill: parent
        visible: tile.isHighlighted
        radius: 12
        color: "transparent"
        border.width: 2
        border.color: tile.participant.broadcastMuted ? "#FF5722" : Theme.successColor
    }
}
