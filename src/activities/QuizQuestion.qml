import QtQuick
import Tavu.Activities
import Tavu.Ui

// The open question with its four answers and the time that is left. The answers are always in sight: in a low window
// they stand in two columns, and the question scrolls above them.
QuizCard {
    id: card

    readonly property bool isLow: parent.height < 520
    readonly property bool isVeryLow: parent.height < 400 // the question comes first
    readonly property int seconds: quiz.remainingSeconds
    readonly property color clockColor: quiz.remainingShare > 0.5 ? "#FFB300" : quiz.remainingShare > 0.25 ? Theme.warningColor : Theme.dangerColor

    answerCount: quiz.answerCount
    secondsLeft: isVeryLow ? seconds : -1

    Item {
        width: parent.width
        height: 34
        visible: card.quiz.isJoined

        QuizLine {
            anchors.left: parent.left
            anchors.right: out.left
            height: parent.height
            isCentered: false
            icon: "how-to-reg"
            color: "#81C784"
            text: Tr.t("competition.you_participating")
        }
        AppButton {
            id: out

            anchors.right: parent.right
            implicitHeight: 34
            kind: AppButton.Plain
            color: "#FF8A80"
            text: Tr.t("competition.withdraw")
            onClicked: card.quiz.withdrawFromCompetition()
        }
    }
    Item {
        width: parent.width
        height: 52
        visible: !card.isVeryLow

        Item {
            id: ring

            anchors.left: parent.left
            width: 52
            height: 52
            Accessible.role: Accessible.StaticText
            Accessible.name: Tr.t("competition.seconds_short", {n: card.seconds})

            Arc { anchors.fill: parent; stroke: 4; share: 1; color: "#26FFFFFF" }
            Arc { anchors.fill: parent; stroke: 4; share: card.quiz.remainingShare; color: card.clockColor }
            AppText {
                anchors.centerIn: parent
                text: card.seconds
                look: Theme.titleMedium
                color: card.clockColor
            }
        }
        Column {
            anchors.left: ring.right
            anchors.leftMargin: 12
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            spacing: 2

            AppText {
                width: parent.width
                visible: text !== ""
                text: card.quiz.questionPlace
                color: "#B3FFFFFF"
                maximumLineCount: 1
            }
            QuizLine {
                width: parent.width
                visible: card.quiz.questionFrom !== ""
                isCentered: false
                maximumLineCount: 1
                icon: "campaign"
                color: "#FFC107"
                text: Tr.t("competition.question_from", {name: card.quiz.questionFrom})
            }
        }
    }
    Rectangle { width: parent.width; height: 1; color: "#66FFC107" }
    AppText {
        width: parent.width
        text: card.quiz.questionText
        look: Theme.titleMedium
        color: "#FFFFFF"
        horizontalAlignment: card.quiz.isShort ? Text.AlignHCenter : card.quiz.isRightToLeft ? Text.AlignRight : Text.AlignLeft
        LayoutMirroring.enabled: false
    }
    foot: Grid {
        id: answers

        width: card.width - 32
        columns: card.isLow ? 2 : 1
        spacing: 10
        LayoutMirroring.enabled: card.quiz.isRightToLeft

        Repeater {
            model: ["A", "B", "C", "D"]

            QuizAnswer {
                required property string modelData
                required property int index
                // Two answers side by side are equally high.
                readonly property Item beside: card.isLow ? Array.from(answers.children).find(each => each.index === (index ^ 1)) ?? null : null

                width: (answers.width + answers.spacing) / answers.columns - answers.spacing
                height: Math.max(implicitHeight, beside?.implicitHeight ?? 0)
                letter: modelData
                answer: card.quiz.options[index] ?? ""
                isRightToLeft: card.quiz.isRightToLeft
                isSelected: card.quiz.selectedAnswer === modelData
                enabled: card.seconds > 0
                onClicked: card.quiz.submitCompetitionAnswer(modelData)
            }
        }
    }
}
