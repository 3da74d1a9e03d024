import QtQuick
import Tavu.Activities
import Tavu.Ui

// The quiz's present panel, in front of the dimmed room. It opens by itself, so it must never take the keyboard
// from somebody who is writing.
Item {
    id: panel

    required property QuizPlayer quiz

    Rectangle {
        anchors.fill: parent
        color: "#73000000"

        MouseArea {
            anchors.fill: parent
            hoverEnabled: true
            onClicked: panel.quiz.closeCompetitionPanel()
            onWheel: wheel => wheel.accepted = true
        }
        NumberAnimation on opacity { from: 0; to: 1; duration: 200 }
    }
    // The loader stretches what it loads over the room. So each panel stands in an item, and keeps its own size.
    Loader {
        anchors.fill: parent
        sourceComponent: {
            switch (panel.quiz.panel) {
            case QuizDisplay.OpenQuestion: return question
            case QuizDisplay.Results: return results
            case QuizDisplay.FinalResults: return finalResults
            case QuizDisplay.OfferToRejoin: return rejoin
            case QuizDisplay.NoPanel: return null
            default: return announcement
            }
        }
    }
    Component {
        id: announcement

        Item { QuizAnnouncement { quiz: panel.quiz } }
    }
    Component {
        id: question

        Item { QuizQuestion { quiz: panel.quiz } }
    }
    Component {
        id: results

        Item { QuizResults { quiz: panel.quiz } }
    }
    Component {
        id: finalResults

        Item {
            QuizWinners { quiz: panel.quiz }
            CompetitionConfettiBurst { anchors.fill: parent; visible: panel.quiz.winners.length > 0 }
        }
    }
    Component {
        id: rejoin

        Item { QuizRejoin { quiz: panel.quiz } }
    }
}
