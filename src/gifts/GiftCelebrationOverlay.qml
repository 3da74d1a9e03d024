import QtQuick
import Tavu.Gifts
import Tavu.Ui

// The gift that is celebrated now, over the room.
Item {
    id: overlay

    readonly property RoomLayer place: parent as RoomLayer
    readonly property Celebrations gift: Gifts.celebrations
    readonly property bool coversRoom: gift.phase === Celebrations.Animation

    function back(): bool {
        const isOpen = coversRoom
        if (isOpen)
            gift.skip()
        return isOpen
    }

    anchors.fill: parent
    anchors.bottomMargin: place?.composerHeight ?? 0
    clip: true // the confetti starts above the overlay
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true

    Shortcut {
        sequences: [StandardKey.Cancel]
        enabled: overlay.coversRoom
        onActivated: overlay.back()
        onActivatedAmbiguously: overlay.back() // a quiz may be open, too
    }
    Loader {
        anchors.fill: parent
        active: overlay.gift.phase === Celebrations.Intro || overlay.gift.phase === Celebrations.Countdown
        sourceComponent: GiftTeaser { gift: overlay.gift }
    }
    Loader {
        anchors.fill: parent
        active: overlay.coversRoom
        sourceComponent: LuxuryGift { gift: overlay.gift; room: overlay.place?.content ?? null }
    }
}
