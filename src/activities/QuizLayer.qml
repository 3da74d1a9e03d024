import QtQuick
import Tavu.Activities
import Tavu.Ui

// The quiz over the room: a panel, or the button that stands for it. Whoever writes goes on writing.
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
                visible: quizLayer.quiz.panel === QuizDisplay.NoPanel || quizLayer.width > 620 // else it lies on the panel
                isSecond: quizLayer.quiz.button !== QuizDisplay.NoButton
            }
        }
    }
}
