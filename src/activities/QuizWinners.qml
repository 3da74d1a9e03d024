import QtQuick
import Tavu.Activities
import Tavu.Ui

// The final results: the winner, the second and third, and some of the others.
QuizCard {
    id: card

    QuizLine {
        width: parent.width
        icon: "emoji-events"
        color: "#FFC107"
        look: Theme.titleMedium
        text: Tr.t("competition.final_results")
    }
    AppText {
        width: parent.width
        visible: card.quiz.winners.length === 0
        text: Tr.t("competition.no_winner")
        color: "#FFFFFF"
        horizontalAlignment: Text.AlignHCenter
    }
    Repeater {
        model: card.quiz.winners

        Rectangle {
            id: first

            required property var modelData

            width: card.width - 32
            height: winner.height + 24
            radius: 16
            color: "#33FFC107"
            border.color: "#80FFC107"

            Column {
                id: winner

                anchors.centerIn: parent
                width: parent.width - 24
                spacing: 4

                component Line: AppText {
                    width: parent.width
                    color: "#FFC107"
                    horizontalAlignment: Text.AlignHCenter
                    maximumLineCount: 2
                }

                Line { text: Tr.t("competition.winner") }
                Line { text: "🥇"; font.pixelSize: 44 }
                Line { text: first.modelData.displayName; look: Theme.headlineSmall; color: "#FFFFFF"; font.weight: Font.Bold }
                Line { text: Tr.t("competition.winner_stats", {score: first.modelData.totalScore, correct: first.modelData.correctAnswers}) }
            }
        }
    }
    Repeater {
        model: card.quiz.secondAndThird

        QuizPerson {
            required property var modelData

            width: card.width - 32
            isTinted: true
            mark: modelData.rank === 2 ? "🥈" : "🥉"
            color: modelData.rank === 2 ? "#BDBDBD" : "#CD7F32"
            name: modelData.displayName
            points: modelData.totalScore
        }
    }
    AppText {
        width: parent.width
        visible: card.quiz.others.length > 0
        text: Tr.t("competition.remaining_participants")
        color: "#B3FFFFFF"
    }
    Repeater {
        model: card.quiz.others

        QuizPerson {
            required property var modelData

            width: card.width - 32
            mark: modelData.rank
            name: modelData.displayName
            points: modelData.totalScore
        }
    }
}
