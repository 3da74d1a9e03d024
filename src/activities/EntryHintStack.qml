import QtQuick
import Tavu.Activities
import Tavu.Ui

// The hints for somebody who has just entered, over the chat. They never cover a game, the quiz or their buttons.
Item {
    id: layer

    readonly property RoomLayer place: parent as RoomLayer
    readonly property bool isGameShown: Games.isOpen && !Games.isMinimized

    visible: (place?.isOverChat ?? false) && !isGameShown && !Quiz.player.isPlaying && !Quiz.host.canManage
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true

    Column {
        x: 12
        y: 10 + (layer.place?.topMargin ?? 0)
        width: parent.width - 24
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
