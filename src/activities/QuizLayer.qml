import QtQuick
import Tavu.Activities
import Tavu.Ui

// The quiz over the room: one of its panels, or the button that opens it again. It never takes the keyboard
// from somebody who is writing.
Item {
    id: quizLayer

    readonly property QuizPlayer quiz: Quiz.player
    readonly property real topMargin: (parent as RoomLayer)?.topMargin ?? 0

    // The buttons lie neither on the games' own, nor on the first lines of a private chat or of the assistant: those may
    // be all that is said there. They come back with the public chat.
    readonly property bool hasRoom: !((parent as RoomLayer)?.isOverConversation ?? false) && (!Games.isOpen || Games.isMinimized)

    function back(): bool {
        const isOpen = quiz.panel !== QuizDisplay.NoPanel
        if (isOpen)
            quiz.closeCompetitionPanel()
        return isOpen
    }

    anchors.fill: parent
    anchors.bottomMargin: (parent as RoomLayer)?.composerHeight ?? 0
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true

    Shortcut {
        sequences: [StandardKey.Cancel]
        enabled: quizLayer.quiz.panel !== QuizDisplay.NoPanel
        onActivated: quizLayer.back()
        onActivatedAmbiguously: quizLayer.back() // a large gift may cover the room, too
    }
    Loader {
        anchors.fill: parent
        active: quizLayer.quiz.panel !== QuizDisplay.NoPanel
        sourceComponent: CompetitionParticipantPanel { quiz: quizLayer.quiz }
    }
    Loader {
        anchors.fill: parent
        visible: quizLayer.hasRoom
        active: quizLayer.quiz.button !== QuizDisplay.NoButton
        sourceComponent: Item { // stretched over the room by the loader, so that the button keeps its own size
            CompetitionFloatingButton {
                quiz: quizLayer.quiz
                takenAbove: quizLayer.topMargin
                isSecond: Quiz.host.canManageActiveQuiz
            }
        }
    }
    Loader {
        anchors.fill: parent
        visible: quizLayer.hasRoom
        active: Quiz.host.canManageActiveQuiz
        sourceComponent: Item {
            CompetitionManageButton {
                host: Quiz.host
                takenAbove: quizLayer.topMargin
                // In a narrow room it would cover the panel.
                visible: quizLayer.quiz.panel === QuizDisplay.NoPanel || quizLayer.width > 620
            }
        }
    }
}
