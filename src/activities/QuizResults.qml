import QtQuick
import Tavu.Activities
import Tavu.Ui

// The results of the latest question, for the user and for the others.
QuizCard {
    id: card

    readonly property int letter: "ABCD".indexOf(quiz.correctAnswer)

    accent: Theme.successColor

    AppText {
        width: parent.width
        visible: text !== ""
        text: card.quiz.questionPlace
        color: "#B3FFFFFF"
        horizontalAlignment: Text.AlignHCenter
    }
    QuizLine { width: parent.width; icon: "check-circle"; color: "#81C784"; look: Theme.titleMedium; text: Tr.t("competition.question_results") }
    QuizLine {
        width: parent.width
        isTinted: true
        icon: card.quiz.ownResult === QuizPlayer.Correct ? "check-circle" : card.quiz.ownResult === QuizPlayer.Wrong ? "cancel" : "help"
        color: card.quiz.ownResult === QuizPlayer.Correct ? "#81C784" : card.quiz.ownResult === QuizPlayer.Wrong ? "#FF8A80" : "#FFB74D"
        text: {
            switch (card.quiz.ownResult) {
            case QuizPlayer.Correct: return Tr.t("competition.answer_correct")
            case QuizPlayer.Wrong: return Tr.t("competition.answer_wrong")
            default: return Tr.t("competition.no_answer")
            }
        }
    }
    QuizAnswer {
        width: parent.width
        letter: card.quiz.correctAnswer
        answer: card.quiz.options[card.letter] ?? ""
        isRightToLeft: card.quiz.isRightToLeft
        accent: Theme.successColor
        isSelected: true
        enabled: false
        scale: 1
    }
    Rectangle { width: parent.width; height: 1; visible: card.quiz.questionResults.length > 0; color: "#33FFFFFF" }
    Repeater {
        model: card.quiz.questionResults

        QuizPerson {
            required property var modelData

            width: card.width - 32
            icon: modelData.isCorrect ? "check-circle" : "cancel"
            color: modelData.isCorrect ? "#81C784" : "#FF8A80"
            name: modelData.displayName
            points: modelData.isCorrect ? "+10" : "0" // as the service counts them
        }
    }
}
