import QtQuick
import QtQuick.Layouts
import Tavu.Browse
import Tavu.Ui

// The room that the user is about to enter.
GradientBox {
    id: card

    required property roomSummary room
    readonly property bool isPremium: room.roomPremiumColor.valid
    readonly property color accentColor: room.roomPremiumColor
    readonly property color titleColor: isPremium ? room.roomPremiumTextColor : Theme.themeTextColor
    readonly property color quietColor: isPremium ? Theme.tint(titleColor, 0.75) : Theme.secondaryTextColor

    // Moves the picture here from the card that was tapped.
    function receiveThumbnail() {
        if (ThumbnailFlight.roomNumber !== room.roomNumber)
            return
        ThumbnailFlight.roomNumber = 0
        const start = ThumbnailFlight.start
        const place = thumbnail.mapToItem(null, 0, 0, thumbnail.width, thumbnail.height)
        flight.from = Qt.point(start.x - place.x, start.y - place.y)
        flight.restart()
    }

    // Runs when everything has been laid out.
    Timer { interval: 0; running: true; onTriggered: card.receiveThumbnail() }

    implicitHeight: row.implicitHeight + 24
    radius: 14
    direction: Tr.rightToLeft ? GradientBox.CounterDiagonal : GradientBox.Diagonal // the name is on the darker end
    colors: isPremium ? [accentColor, Theme.blend(accentColor, "#FFFFFF", 0.5)] : [Theme.mutedSurfaceColor]

    RowLayout {
        id: row

        anchors.fill: parent
        anchors.margins: 12
        spacing: 12

        RoomThumbnail {
            id: thumbnail

            property point offset

            implicitWidth: 56
            implicitHeight: 56
            room: card.room
            color: card.isPremium ? card.accentColor : Theme.themeTextColor
            transform: Translate { x: thumbnail.offset.x; y: thumbnail.offset.y }

            PropertyAnimation on offset {
                id: flight

                running: false
                to: Qt.point(0, 0)
                duration: 280
                easing.type: Easing.OutCubic
            }
        }
        ColumnLayout {
            Layout.fillWidth: true
            spacing: 2

            AppText {
                Layout.fillWidth: true
                text: card.room.roomName || Tr.t("error.room_fallback_name", {number: card.room.roomNumber})
                look: Theme.titleMedium
                color: card.titleColor
                maximumLineCount: 2
            }
            RowLayout {
                spacing: 6

                AppText {
                    text: "#" + card.room.roomNumber
                    look: Theme.bodySmall
                    color: card.quietColor
                }
                Rectangle {
                    Layout.leftMargin: 4
                    visible: card.room.onlineCount > 0
                    implicitWidth: 7
                    implicitHeight: 7
                    radius: 4
                    color: card.isPremium ? "#FFFFFF" : Theme.successColor
                }
                AppText {
                    visible: card.room.onlineCount > 0
                    text: Tr.t("login.profile.entry_online_count", {count: card.room.onlineCount})
                    look: Theme.bodySmall
                    color: card.quietColor
                }
            }
        }
    }
}
