import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Activities
import Tavu.Ui

// The running poll. When it opens by itself, it is announced first. None of its buttons has the keyboard, so that
// nobody who is typing votes by accident.
AppPopup {
    id: dialog

    enum PollPhase { Intro, Countdown, Reveal, Voting }

    property bool isOpenedByHand: false
    property int phase: isOpenedByHand ? PollVotingView.Voting : PollVotingView.Intro
    property int countdown: 3
    readonly property RoomPoll poll: Polls.poll

    function countDown() { countdown = Math.max(1, countdown - 1) }

    maximumWidth: 480
    padding: 20
    closePolicy: T.Popup.CloseOnEscape // a click meant for the room doesn't hide it

    background: TintedBackdrop {
        color: Theme.primaryColor
        radius: 24

        SoftShadow { anchors.fill: parent; radius: 24; blur: 32; drop: 10; color: "#4D000000" }
    }

    SequentialAnimation {
        running: dialog.opened && !dialog.isOpenedByHand

        PauseAnimation { duration: 1400 }
        PropertyAction { target: dialog; property: "phase"; value: PollVotingView.Countdown }
        SequentialAnimation {
            loops: 3

            NumberAnimation { target: number; property: "scale"; from: 1.8; to: 1; duration: 500; easing.type: Easing.OutCubic }
            ScriptAction { script: dialog.countDown() }
        }
        PropertyAction { target: dialog; property: "phase"; value: PollVotingView.Reveal }
        PauseAnimation { duration: 700 }
        PropertyAction { target: dialog; property: "phase"; value: PollVotingView.Voting }
    }

    contentItem: Item {
        implicitHeight: dialog.phase === PollVotingView.Voting ? voting.implicitHeight : 240
        LayoutMirroring.enabled: Tr.rightToLeft
        LayoutMirroring.childrenInherit: true

        component Phase: Item {
            required property bool isPresent

            anchors.fill: parent
            opacity: isPresent ? 1 : 0
            visible: opacity > 0
            Behavior on opacity { NumberAnimation { duration: 400 } }
        }

        Phase {
            isPresent: dialog.phase === PollVotingView.Intro

            Column {
                anchors.centerIn: parent
                width: parent.width
                spacing: 12

                AppIcon {
                    anchors.horizontalCenter: parent.horizontalCenter
                    icon: "poll"
                    size: 56
                    color: Theme.primaryColor
                }
                AppText {
                    width: parent.width
                    text: Tr.t("poll.incoming_from")
                    look: Theme.bodyLarge
                    horizontalAlignment: Text.AlignHCenter
                }
                AppText {
                    width: parent.width
                    text: dialog.poll.creatorName
                    look: Theme.headlineSmall
                    horizontalAlignment: Text.AlignHCenter
                    maximumLineCount: 2
                }
            }
        }
        Phase {
            isPresent: dialog.phase === PollVotingView.Countdown

            AppText {
                id: number

                anchors.centerIn: parent
                text: dialog.countdown
                font.pixelSize: 88
                font.weight: Font.Bold
                color: Theme.primaryColor
            }
        }
        Phase {
            isPresent: dialog.phase === PollVotingView.Reveal

            AppText {
                anchors.fill: parent
                text: dialog.poll.question
                look: Theme.headlineSmall
                horizontalAlignment: Text.AlignHCenter
                verticalAlignment: Text.AlignVCenter
            }
        }
        Phase {
            isPresent: dialog.phase === PollVotingView.Voting

            PollVoting {
                id: voting

                anchors.fill: parent
                popup: dialog
                poll: dialog.poll
                isOpen: dialog.phase === PollVotingView.Voting
                onHideClicked: dialog.close()
            }
        }
    }
}
