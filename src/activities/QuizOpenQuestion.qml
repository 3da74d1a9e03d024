import QtQuick
import QtQuick.Templates as T
import Tavu.Activities
import Tavu.Ui

// The open question for its host: who hasn't answered yet, and a button that ends it. Its height never changes.
Rectangle {
    id: card

    required property QuizHost host
    readonly property bool isOpen: host.isQuestionActive

    implicitHeight: column.height + 28
    radius: Theme.radius
    color: Theme.tint("#FF9800", 0.1)
    border.color: Theme.tint("#FF9800", 0.5)

    Column {
        id: column

        anchors.centerIn: parent
        width: parent.width - 28
        spacing: 10

        Item {
            width: parent.width
            height: 24

            AppText {
                anchors.left: parent.left
                anchors.right: left.left
                anchors.verticalCenter: parent.verticalCenter
                text: Tr.t("competition.active_question")
                look: Theme.titleSmall
                opacity: card.isOpen ? 1 : 0.4
            }
            Chip {
                id: left

                anchors.right: parent.right
                anchors.verticalCenter: parent.verticalCenter
                visible: card.host.remainingSeconds > 0
                accent: "#FF9800"
                icon: "timer"
                text: Tr.t("competition.seconds_short", {n: card.host.remainingSeconds})
            }
        }
        AppText {
            width: parent.width
            opacity: card.isOpen && card.host.knowsAnswerers ? 1 : 0
            text: Tr.t("competition.answer_stats", {answered: card.host.answerCount, pending: card.host.pendingAnswerers.length})
            color: Theme.secondaryTextColor
        }
        AppText {
            readonly property bool isWaited: card.host.pendingAnswerers.length > 0

            width: parent.width
            text: card.isOpen && card.host.whoIsAwaited ? Tr.t(card.host.whoIsAwaited) : ""
            look: Theme.labelLarge
            color: isWaited ? Theme.secondaryTextColor : Theme.isDarkTheme ? "#81C784" : "#2E7D32"
        }
        Flickable {
            width: parent.width
            height: 46 // two rows
            contentHeight: names.height
            boundsBehavior: Flickable.StopAtBounds
            clip: true
            T.ScrollBar.vertical: AppScrollBar { isSlim: true }

            Flow {
                id: names

                width: parent.width
                spacing: 6

                Repeater {
                    model: card.isOpen && card.host.knowsAnswerers ? card.host.pendingAnswerers : []

                    Chip {
                        required property string modelData

                        width: Math.min(implicitWidth, names.width)
                        text: modelData
                    }
                }
            }
        }
        AppButton {
            width: parent.width
            kind: AppButton.Outlined
            color: Theme.isDarkTheme ? "#FFB74D" : "#E65100"
            icon.name: "stop"
            enabled: card.isOpen && !card.host.isBusy
            text: Tr.t("competition.end_question_now")
            onClicked: card.host.endCompetitionQuestion()
        }
    }
}
