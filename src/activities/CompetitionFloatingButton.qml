import QtQuick
import Tavu.Activities
import Tavu.Ui

// Stands for the quiz's closed panel and opens it again. The user can drag it to wherever it doesn't disturb him.
FloatingItem {
    id: floating

    required property QuizPlayer quiz
    required property bool isSecond // below the host's own button
    readonly property bool isResults: quiz.button === QuizDisplay.ToResults
    readonly property string text: {
        switch (quiz.button) {
        case QuizDisplay.ToResults: return Tr.t("competition.fab_question_results")
        case QuizDisplay.ToLastResults: return Tr.t("competition.fab_view_results")
        case QuizDisplay.ToRejoin: return Tr.t("competition.fab_active_question")
        default: return Tr.t("competition.fab_active_question_timer", {seconds: quiz.remainingSeconds})
        }
    }

    start: Qt.point(quiz.button === QuizDisplay.ToLastResults ? 16 : 8, isSecond ? 76 : 16)
    width: Math.min(row.implicitWidth + 32, parent.width - 2 * margin)
    height: 48

    Pressable {
        id: pill

        readonly property color ink: Theme.textOn(floating.isResults ? "#00897B" : "#FFA000")

        anchors.fill: parent
        radius: 24
        text: floating.text
        background: GradientBox {
            radius: 24
            direction: GradientBox.Horizontal
            colors: floating.isResults ? ["#43A047", "#00897B"] : ["#FFA000", "#F57C00"]
            borderWidth: floating.isDragged ? 2 : 0
            borderColor: "#FFFFFF"

            SoftShadow { anchors.fill: parent; radius: 24; blur: 16; drop: 4; color: floating.isResults ? "#6643A047" : "#66FF9800" }
        }
        onClicked: floating.quiz.openCompetitionPanel()

        Row {
            id: row

            anchors.centerIn: parent
            spacing: 8

            AppIcon {
                anchors.verticalCenter: parent.verticalCenter
                icon: floating.isResults ? "check-circle" : floating.quiz.button === QuizDisplay.ToLastResults ? "emoji-events" : "quiz"
                size: 20
                color: pill.ink
            }
            AppText {
                anchors.verticalCenter: parent.verticalCenter
                text: floating.text
                look: Theme.titleSmall
                color: pill.ink
                wrapMode: Text.NoWrap
            }
        }
    }
}
