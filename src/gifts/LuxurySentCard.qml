import QtQuick
import Tavu.Gifts
import Tavu.Ui

// The names of a large gift's sender and receiver.
GradientBox {
    id: card

    required property giftParty sender
    required property giftParty receiver

    height: content.height + 26
    radius: 20
    colors: ["#620D2A", "#4B082B", "#2E2700"]
    borderColor: "#A6FFD700"
    borderWidth: 1.4
    opacity: 0

    SequentialAnimation {
        running: true

        PauseAnimation { duration: 450 }
        ParallelAnimation {
            NumberAnimation { target: card; property: "opacity"; to: 1; duration: 550 }
            NumberAnimation {
                target: card
                property: "y"
                from: 10 - card.height * 0.35
                to: 10
                duration: 550
                easing.type: Easing.OutCubic
            }
        }
    }
    SoftShadow { anchors.fill: parent; radius: 20; blur: 22; drop: 8; color: "#59E91E63" }
    Column {
        id: content

        x: 14
        y: 12
        width: parent.width - 28

        Rectangle {
            anchors.horizontalCenter: parent.horizontalCenter
            width: badge.width + 20
            height: badge.height + 8
            radius: 20
            color: "#38000000"
            border.color: "#80FFD700"

            Row {
                id: badge

                anchors.centerIn: parent
                spacing: 6

                AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: "card-giftcard"; size: 15; color: "#F8BBD0" }
                AppText {
                    anchors.verticalCenter: parent.verticalCenter
                    width: Math.min(implicitWidth, content.width - 41) // the icon, its gap and the badge's margins
                    text: Tr.t("gifts.room_sent_badge_luxury")
                    color: "#FFF4DC"
                    font.pixelSize: 13
                    font.weight: Font.ExtraBold
                }
            }
        }
        Item { width: 1; height: 12 }
        GiftPartyRow { width: parent.width; party: card.sender }
        AppIcon {
            anchors.horizontalCenter: parent.horizontalCenter
            height: 34
            icon: "arrow-downward"
            size: 22
            color: "#F48FB1"
        }
        GiftPartyRow { width: parent.width; party: card.receiver }
    }
}
