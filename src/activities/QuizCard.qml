import QtQuick
import QtQuick.Templates as T
import Tavu.Activities
import Tavu.Ui

// The frame of the quiz's panels: a dark card in every theme, with a button that closes it. In a low window its content
// scrolls, except for the part at its foot.
Rectangle {
    id: card

    required property QuizPlayer quiz
    property color accent: "#FFC107"
    property int answerCount: 0 // shown on a badge at the card's corner
    property bool hasScore: true
    property int secondsLeft: -1 // shown in place of the score, where the room is too low for a clock of its own
    property bool isAtBottom: false
    default property alias body: column.data
    property alias foot: footPlace.data

    x: Math.round((parent.width - width) / 2)
    y: isAtBottom ? parent.height - height - 10 : Math.round((parent.height - height) / 2)
    width: Math.min(460, parent.width - 20)
    height: Math.min(flickable.y + column.height + footPlace.space + 16, parent.height - 20)
    radius: 20
    color: "#1E1E1E"
    border.width: 1.5
    border.color: accent

    SoftShadow { anchors.fill: parent; radius: 20; blur: 32; drop: 10; color: "#80000000" }
    // Keeps clicks beside the buttons from closing the panel.
    MouseArea { anchors.fill: parent; onWheel: wheel => wheel.accepted = true }
    QuizLine {
        anchors.left: parent.left
        anchors.leftMargin: 16
        y: 12
        width: card.width - 72
        height: 32
        visible: card.hasScore && (card.secondsLeft >= 0 || card.quiz.score >= 0)
        icon: card.secondsLeft < 0 ? "emoji-events" : "timer"
        color: "#FFC107"
        isTinted: true
        text: card.secondsLeft < 0 ? Tr.t("competition.your_score", {score: card.quiz.score})
                                   : Tr.t("competition.seconds_short", {n: card.secondsLeft})
    }
    IconButton {
        anchors.right: parent.right
        anchors.rightMargin: 8
        y: 8
        icon.name: "close"
        color: "#FFFFFF"
        text: Tr.t("competition.close")
        onClicked: card.quiz.closeCompetitionPanel()
    }
    Flickable {
        id: flickable

        x: 16
        y: 52
        width: card.width - 32
        height: card.height - y - footPlace.space - 16
        contentHeight: column.height
        boundsBehavior: Flickable.StopAtBounds
        clip: contentHeight > height
        T.ScrollBar.vertical: AppScrollBar {
            parent: card
            x: Tr.rightToLeft ? 2 : card.width - width - 2
            y: flickable.y
            height: flickable.height
            isSlim: true
            ink: "#FFFFFF"
        }

        Column {
            id: column

            width: flickable.width
            spacing: 10
        }
    }
    Item {
        id: footPlace

        readonly property real space: childrenRect.height > 0 ? childrenRect.height + 10 : 0

        x: 16
        y: card.height - childrenRect.height - 16
        width: card.width - 32
    }
    Rectangle {
        anchors.left: parent.left
        anchors.leftMargin: -8
        y: -8
        width: Math.max(28, answers.width + 16)
        height: 28
        radius: 14
        visible: card.answerCount > 0
        color: card.accent

        Row {
            id: answers

            anchors.centerIn: parent
            spacing: 4

            AppIcon { icon: "how-to-reg"; size: 16; color: "#000000" }
            AppText { text: card.answerCount; look: Theme.labelMedium; color: "#000000" }
        }
    }
}
