import QtQuick
import QtQuick.Layouts
import Tavu.Activities
import Tavu.Ui

// The dialog for a quiz's hosts. It shows the form for a new quiz, then the one that starts it, then the running quiz.
AppDialog {
    id: dialog

    readonly property QuizHost host: Quiz.host
    readonly property bool hasQuiz: host.step === QuizHost.Starting || host.step === QuizHost.Running

    title: {
        switch (host.step) {
        case QuizHost.Creating: return Tr.t("competition.create_new")
        case QuizHost.Starting: return Tr.t("competition.start_auto")
        default: return Tr.t("competition.manage_dialog_title")
        }
    }
    icon: "emoji-events"
    iconColor: "#FFA000"
    hasCloseButton: true

    Loader {
        Layout.fillWidth: true
        sourceComponent: {
            switch (dialog.host.step) {
            case QuizHost.Loading: return loading
            case QuizHost.Unreachable: return unreachable
            case QuizHost.Creating: return creating
            case QuizHost.HeldByAnother: return another
            case QuizHost.Starting: return starting
            default: return running
            }
        }
    }
    QuizOpenQuestion { // between two questions it keeps its place, and the buttons theirs
        Layout.fillWidth: true
        visible: dialog.host.step === QuizHost.Running || (dialog.hasQuiz && dialog.host.isQuestionActive)
        host: dialog.host
    }
    AppButton {
        Layout.fillWidth: true
        visible: dialog.hasQuiz
        kind: AppButton.Outlined
        danger: true
        icon.name: "stop-circle"
        enabled: !dialog.host.isBusy
        text: Tr.t("competition.finish_competition")
        onClicked: dialog.host.finishCompetition()
    }
    AppText {
        Layout.fillWidth: true
        visible: text !== ""
        text: dialog.host.errorText
        look: Theme.bodySmall
        color: Theme.dangerTextColor
        horizontalAlignment: Text.AlignHCenter
    }

    Component {
        id: loading

        Item {
            implicitHeight: 120

            BusyIndicator { anchors.centerIn: parent; color: "#FFA000" }
        }
    }
    Component {
        id: unreachable

        StatePanel {
            icon: "cloud-off"
            text: Tr.t("error.server_unavailable")
            hasAction: true
            onAction: dialog.host.refreshCompetitionPanel()
        }
    }
    Component {
        id: creating

        CompetitionCreateForm { host: dialog.host }
    }
    Component {
        id: another

        AppText { text: Tr.t("competition.held_by", {name: dialog.host.hostName}); look: Theme.bodyLarge }
    }
    Component {
        id: starting

        QuizStartForm { host: dialog.host }
    }
    Component {
        id: running

        Rectangle {
            readonly property bool isStarting: dialog.host.countdownSeconds > 0

            implicitHeight: told.implicitHeight + 24
            radius: Theme.radius
            color: Theme.tint(Theme.successColor, 0.12)

            BusyIndicator { id: wheel; anchors.left: parent.left; anchors.leftMargin: 12; anchors.verticalCenter: parent.verticalCenter; width: 20; height: 20; color: Theme.successColor }
            AppText {
                id: told

                anchors.left: wheel.right
                anchors.leftMargin: 12
                anchors.right: parent.right
                anchors.rightMargin: 12
                anchors.verticalCenter: parent.verticalCenter
                opacity: parent.isStarting ? 0 : 1
                text: Tr.t("competition.auto_running", {n: dialog.host.plannedQuestionCount})
            }
            AppText {
                anchors.fill: told
                verticalAlignment: Text.AlignVCenter
                visible: parent.isStarting
                text: Tr.t("competition.countdown_starts", {n: dialog.host.countdownSeconds})
            }
        }
    }
}
