import QtQuick
import Tavu.Browse
import Tavu.Services
import Tavu.Ui

// One room in a list.
Pressable {
    id: card

    required property roomSummary room
    required property bool isFavorite
    readonly property bool styled: room.isPremiumStyled
    readonly property color accent: styled ? room.roomPremiumColor : Theme.primaryColor
    readonly property color textColor: styled ? room.roomPremiumTextColor : Theme.themeTextColor

    signal favoriteToggled

    onClicked: ThumbnailFlight.leave(room.roomNumber, thumbnail)

    implicitHeight: 84
    radius: 14
    text: room.roomName || Tr.t("error.room_fallback_name", {number: room.roomNumber})

    background: Item {
        SoftShadow {
            anchors.fill: parent
            radius: card.radius
            color: card.down ? Theme.tint(card.accent, 0.25) : "#1A000000"
            blur: card.down ? 12 : 6
            drop: card.down ? 1 : 2
        }
        SoftShadow {
            anchors.fill: parent
            visible: card.styled
            radius: card.radius
            color: Theme.tint(card.accent, card.hovered ? 0.6 : 0.35)
            blur: 12
            drop: 0
        }
        Rectangle {
            anchors.fill: parent
            visible: !card.styled
            radius: card.radius
            color: Theme.themeForegroundColor
        }
        Loader {
            anchors.fill: parent
            active: card.styled
            sourceComponent: GradientBox {
                // Behind the name the card has the room's own colour, as the name's colour was chosen for that.
                colors: [card.accent, Theme.blend(card.accent, "#FFFFFF", 0.5)]
                direction: card.mirrored ? GradientBox.CounterDiagonal : GradientBox.Diagonal
                radius: card.radius

                Rectangle { // a sheen from above
                    anchors.fill: parent
                    radius: card.radius
                    gradient: Gradient {
                        GradientStop { position: 0; color: Theme.tint(card.accent, card.hovered ? 0.22 : 0.12) }
                        GradientStop { position: 0.55; color: Theme.tint(card.accent, 0) }
                    }
                }
                GradientBox {
                    x: card.mirrored ? 0 : parent.width - width
                    y: 10
                    width: 4
                    height: parent.height - 20
                    colors: ["#FFE082", "#F59E0B", "#D97706"]
                    direction: GradientBox.Vertical
                    radius: 2
                }
            }
        }
        Rectangle {
            anchors.fill: parent
            radius: card.radius
            color: card.hovered ? Theme.tint(card.accent, 0.04) : "transparent"
            border.width: card.down ? 2 : 1
            border.color: Theme.tint(card.accent, card.down ? 0.5 : card.styled ? 0.79 : card.hovered ? 0.35 : 0)
            Behavior on border.color { ColorAnimation { duration: 120 } }
        }
    }

    RoomThumbnail {
        id: thumbnail

        anchors.left: parent.left
        anchors.leftMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        room: card.room
        color: card.styled ? card.accent : card.textColor

        Rectangle {
            anchors.fill: parent
            visible: card.styled
            radius: 12
            color: "transparent"
            border.width: 1.5
            border.color: Theme.tint("#F59E0B", 0.55)
        }
    }
    Column {
        anchors.left: thumbnail.right
        anchors.right: side.left
        anchors.leftMargin: 12
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        spacing: 4

        AppText {
            width: parent.width
            text: card.text
            look: Theme.titleMedium
            font.pixelSize: UserSettings.useAppFont ? 16 : 17
            color: card.textColor
            maximumLineCount: 1
        }
        AppText {
            width: parent.width
            visible: text !== ""
            text: card.room.cardDescription
            color: Theme.tint(card.textColor, 0.75)
            maximumLineCount: 1
        }
    }
    Column {
        id: side

        anchors.right: parent.right
        anchors.rightMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        width: 50
        spacing: 8

        Pressable {
            id: star

            anchors.horizontalCenter: parent.horizontalCenter
            width: 32
            height: 32
            radius: 16
            shrink: 0.86
            costsNothing: true
            text: card.isFavorite ? Tr.t("rooms.favorite_remove") : Tr.t("rooms.favorite_add")
            onClicked: card.favoriteToggled()
            background: Rectangle {
                radius: 16
                // Agreed: it is white for all premium rooms, also for those without a colour.
                color: card.room.isPremium ? star.hovered ? "#FFFFFF" : "#D9FFFFFF"
                     : card.isFavorite || star.hovered ? Theme.tint("#FFC107", star.hovered ? 0.35 : 0.2)
                                                       : Theme.tint("#9E9E9E", 0.1)
                Behavior on color { ColorAnimation { duration: 120 } }
            }

            AppIcon {
                anchors.centerIn: parent
                icon: card.isFavorite ? "star" : "star-border"
                size: star.hovered ? 22 : 20
                color: card.isFavorite || star.hovered ? "#FFB300" : "#9E9E9E"
            }
        }
        RoomOnlineCountBadge {
            anchors.horizontalCenter: parent.horizontalCenter
            count: card.room.onlineCount
            premiumStyled: card.styled
        }
    }
}
