import QtQuick
import Tavu.Activities
import Tavu.Room
import Tavu.Ui

// The hints for somebody who has just entered, over the chat. They never cover a game, the quiz or their buttons, and lie
// beside the user's own picture, which begins at the left.
Item {
    id: layer

    readonly property RoomLayer place: parent as RoomLayer
    // A narrower room has no place beside the picture.
    readonly property bool isBesidePicture: RoomController.ownCamera.state !== OwnCamera.Off && width >= 560
    readonly property bool isGameShown: Games.isOpen && !Games.isMinimized

    visible: (place?.isOverChat ?? false) && !isGameShown && !Quiz.player.isShown && !Quiz.player.isPlaying
             && !Quiz.host.canManageActiveQuiz
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true

    Column {
        x: layer.isBesidePicture ? 208 : 12
        y: 10 + (layer.place?.topMargin ?? 0) + (Quiz.player.button === QuizDisplay.NoButton ? 0 : 60) // below the button
        width: parent.width - x - 12
        spacing: 8

        EntryHintCard {
            hint: EntryHints.talkChallenge
            look: Tavu.EntryHintTheme.TalkChallenge
        }
        EntryHintCard {
            hint: EntryHints.luckyWheel
            look: Tavu.EntryHintTheme.LuckyWheel
            isSecond: EntryHints.talkChallenge.isShown
        }
    }
}
