import QtQuick
import Tavu.Activities
import Tavu.Ui

// Counts down to a question, or tells what the quiz is waiting for.
Rectangle {
    id: card

    required property QuizPlayer quiz
    readonly property bool isCounting: quiz.panel === QuizDisplay.GetReady

    anchors.centerIn: parent
    width: Math.min(320, parent.width - 20)
    height: column.height + 48
    radius: 24
    color: "#1E1E1E"
    border.width: 1.5
    border.color: "#FFC107"

    SoftShadow { anchors.fill: parent; radius: 24; blur: 32; drop: 10; color: "#80000000" }
    Column {
        id: column

        anchors.centerIn: parent
        width: parent.width - 48
        spacing: 14

        AppText {
            width: parent.width
            visible: card.isCounting
            text: Tr.t("competition.get_ready")
            look: Theme.titleLarge
            color: "#FFC107"
            horizontalAlignment: Text.AlignHCenter
        }
        AppText {
            id: number

            anchors.horizontalCenter: parent.horizontalCenter
            visible: card.isCounting
            text: card.quiz.countdownSeconds
            font.pixelSize: 80
            font.weight: Font.Bold
            color: "#FFFFFF"
            onTextChanged: step.restart()

            NumberAnimation { id: step; target: number; property: "scale"; from: 1.5; to: 1; duration: 400; easing.type: Easing.OutCubic }
        }
        BusyIndicator {
            anchors.horizontalCenter: parent.horizontalCenter
            visible: !card.isCounting
            color: "#FFC107"
        }
        AppText {
            width: parent.width
            text: {
                if (card.isCounting)
                    return Tr.t("competition.question_starting")
                return Tr.t(card.quiz.panel === QuizDisplay.AwaitingWinner ? "competition.final_results" : "competition.loading_question")
            }
            look: Theme.bodyLarge
            color: card.isCounting ? "#B3FFFFFF" : "#FFC107"
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
