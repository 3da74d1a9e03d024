import QtQuick
import Tavu.Activities
import Tavu.Ui

// The quiz over the room: one of its panels, or the button that opens it again. It never takes the keyboard
// from somebody who is writing.
Item {
    id: quizLayer

    readonly property QuizPlayer quiz: Quiz.player

    anchors.fill: parent
    anchors.bottomMargin: (parent as RoomLayer)?.composerHeight ?? 0
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true

    Loader {
        anchors.fill: parent
        active: quizLayer.quiz.panel !== QuizDisplay.NoPanel
        sourceComponent: CompetitionParticipantPanel { quiz: quizLayer.quiz }
    }
    Loader {
        anchors.fill: parent
        active: quizLayer.quiz.button !== QuizDisplay.NoButton
        sourceComponent: Item {
            CompetitionFloatingButton { quiz: quizLayer.quiz }
        }
    }
    Loader {
        anchors.fill: parent
        active: Quiz.host.canManage
        sourceComponent: Item {
            CompetitionManageButton {
                host: Quiz.host
                // In a narrow room it would cover the panel.
                visible: quizLayer.quiz.panel === QuizDisplay.NoPanel || quizLayer.width > 620
                isSecond: quizLayer.quiz.button !== QuizDisplay.NoButton
            }
        }
    }
}
