import QtQuick
import Tavu.Gifts
import Tavu.Ui

// Covers the room with a large gift's animation and the names of its sender and receiver.
Item {
    id: view

    required property Celebrations gift
    required property Item room

    Cover { anchors.fill: parent }
    MouseArea { anchors.fill: parent; hoverEnabled: true; onWheel: wheel => wheel.accepted = true } // nobody can aim below
    GiftBackdrop { anchors.fill: parent; room: view.room }
    ParticleBurst { anchors.fill: parent; fades: true }
    Item {
        anchors.fill: parent

        GiftAnimationPlayer {
            readonly property real bandTop: Math.max(parent.height * 0.2, card.height + 16)
            readonly property real bandEnd: parent.height * 0.84

            x: (parent.width - width) / 2
            y: (bandTop + bandEnd - height) / 2
            width: parent.width * 0.55
            height: Math.min(parent.height * 0.55, bandEnd - bandTop)
            address: view.gift.animation
            still: view.gift.thumbnail
        }
        LuxurySentCard {
            id: card

            x: (parent.width - width) / 2
            width: Math.min(420, parent.width - 32)
            sender: view.gift.sender
            receiver: view.gift.receiver
        }
        IconButton {
            anchors.right: parent.right
            anchors.rightMargin: 8
            y: card.x > width + 16 ? 10 : card.height + 16 // beside the names, if there is room
            icon.name: "close"
            color: "#FFFFFF"
            text: Tr.t("common.close")
            onClicked: view.gift.skip()
        }
        NumberAnimation on opacity { from: 0; to: 1; duration: 600 }
    }
}
