import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tavu.Activities
import Tavu.Ui

// The question, its options, and for its creator the button that ends the poll.
ColumnLayout {
    id: voting

    required property T.Popup popup // where it is shown
    required property RoomPoll poll
    required property bool isOpen // the dialog shows this; the options come in one by one when it does
    readonly property var options: poll.options
    readonly property int seconds: poll.remainingSeconds

    signal hideClicked

    spacing: 14

    RowLayout {
        Layout.fillWidth: true

        Chip { icon: "how-to-vote"; accent: Theme.primaryColor; text: Tr.t("common.vote") }
        Item { Layout.fillWidth: true }
        Chip {
            icon: "timer"
            accent: voting.poll.canVote ? Theme.successColor : Theme.dangerColor
            text: voting.poll.canVote ? Math.floor(voting.seconds / 60) + ":" + String(voting.seconds % 60).padStart(2, "0")
                                      : Tr.t("common.ended")
        }
    }
    Flickable {
        id: flickable

        Layout.fillWidth: true
        Layout.fillHeight: true
        implicitHeight: column.height
        contentHeight: column.height
        boundsBehavior: Flickable.StopAtBounds
        clip: contentHeight > height
        T.ScrollBar.vertical: EdgeScrollBar { popup: voting.popup; list: flickable }

        Column {
            id: column

            width: flickable.width
            spacing: 10

            AppText {
                width: parent.width
                text: voting.poll.question
                look: Theme.titleLarge
                horizontalAlignment: Text.AlignHCenter
            }
            AppText {
                width: parent.width
                text: Tr.t("poll.by_creator", {name: voting.poll.creatorName})
                look: Theme.bodySmall
                color: Theme.secondaryTextColor
                horizontalAlignment: Text.AlignHCenter
                maximumLineCount: 1
            }
            Chip {
                anchors.horizontalCenter: parent.horizontalCenter
                isTinted: false
                icon: voting.poll.allowMultiple ? "check-box" : "radio-button-checked"
                text: Tr.t(voting.poll.allowMultiple ? "common.multiple" : "common.single")
            }
            Repeater {
                model: voting.isOpen ? voting.options.length : 0

                StaggeredEntry {
                    id: entry

                    required index

                    width: column.width
                    height: tile.height

                    PollOption {
                        id: tile

                        width: parent.width
                        option: voting.options[entry.index]
                        mark: {
                            if (voting.poll.allowMultiple)
                                return option.isChosen ? "check-box" : "check-box-outline-blank"
                            return option.isChosen ? "radio-button-checked" : "radio-button-unchecked"
                        }
                        isHighlighted: option.isChosen
                        isShareShown: voting.poll.isTallyShown
                        enabled: voting.poll.canVote
                        Accessible.role: voting.poll.allowMultiple ? Accessible.CheckBox : Accessible.RadioButton
                        Accessible.checked: option.isChosen
                        onClicked: voting.poll.choose(entry.index)
                    }
                }
            }
        }
    }
    AppText {
        Layout.fillWidth: true
        text: Tr.t("poll.total_voters", {count: voting.poll.totalVoters})
        look: Theme.bodySmall
        color: Theme.secondaryTextColor
        horizontalAlignment: Text.AlignHCenter
    }
    RowLayout {
        Layout.fillWidth: true
        spacing: 10

        AppButton {
            Layout.fillWidth: true
            Layout.preferredWidth: 1
            visible: voting.poll.isOwn
            danger: voting.poll.canVote
            busy: voting.poll.isSending
            text: Tr.t(voting.poll.canVote ? "poll.end_early" : "poll.send_results")
            onClicked: voting.poll.canVote ? voting.poll.closePoll() : voting.poll.sharePollResults()
        }
        AppButton {
            Layout.fillWidth: true
            Layout.preferredWidth: 1
            kind: AppButton.Outlined
            text: Tr.t(voting.poll.canVote ? "common.hide" : "common.close")
            onClicked: voting.hideClicked()
        }
    }
}
