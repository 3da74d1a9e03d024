import QtQuick
import Tavu.Gifts
import Tavu.Ui

// A large gift's animation in place of the room, and who gave it to whom.
Item {
    id: view

    required property Celebrations gift
    required property Item room

    Cover { anchors.fill: parent }
    GiftBackdrop { anchors.fill: parent; room: view.room }
    ParticleBurst { anchors.fill: parent; fades: true }
    Item {
        anchors.fill: parent

        GiftAnimationPlayer {
            x: (parent.width - width) / 2
            y: parent.height * 0.2 + (parent.height * 0.64 - height) / 2
            width: parent.width * 0.55
            height: parent.height * 0.55
            address: view.gift.animation
            still: view.gift.thumbnail
        }
        LuxurySentCard {
            x: (parent.width - width) / 2
            width: Math.min(420, parent.width - 32)
            sender: view.gift.sender
            receiver: view.gift.receiver
        }
        NumberAnimation on opacity { from: 0; to: 1; duration: 600 }
    }
}
