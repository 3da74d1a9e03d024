import QtQuick
import Tavu.Activities
import Tavu.Ui

// Offers a player who has left the quiz to come back for the running question.
QuizCard {
    id: card

    accent: "#9E9E9E"
    hasScore: false
    isAtBottom: true

    AppIcon { anchors.horizontalCenter: parent.horizontalCenter; icon: "quiz"; size: 40; color: "#FFC107" }
    AppText {
        width: parent.width
        text: Tr.t("competition.rejoin_title")
        look: Theme.titleLarge
        color: "#FFFFFF"
        horizontalAlignment: Text.AlignHCenter
    }
    AppText {
        width: parent.width
        text: Tr.t("competition.rejoin_body")
        color: "#B3FFFFFF"
        horizontalAlignment: Text.AlignHCenter
    }
    AppButton {
        width: parent.width
        color: "#FFA000"
        icon.name: "login"
        text: Tr.t("competition.rejoin_button")
        onClicked: card.quiz.rejoinCompetition()
    }
}
