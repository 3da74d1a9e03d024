import QtQuick
import Tavu.Activities
import Tavu.Ui

// The result of a spin, and when the user can spin again.
Column {
    id: card

    readonly property bool hasWon: LuckyWheel.phase === LuckyWheel.Won

    component Line: AppText {
        width: parent.width
        horizontalAlignment: Text.AlignHCenter
    }

    spacing: 8
    transform: Translate { id: shift }

    ParallelAnimation {
        running: true

        NumberAnimation { target: card; property: "opacity"; from: 0; to: 1; duration: 700; easing.type: Easing.OutSine }
        NumberAnimation { target: shift; property: "y"; from: 24; to: 0; duration: 700; easing.type: Easing.OutCubic }
        SequentialAnimation {
            NumberAnimation { target: card; property: "scale"; from: 0.4; to: 1.12; duration: 100 }
            NumberAnimation { target: card; property: "scale"; to: 1; duration: 600; easing.type: Easing.OutCubic }
        }
    }

    ResultEmblem {
        width: parent.width
        height: card.hasWon ? 120 : 84
        hasWon: card.hasWon
    }
    Line {
        text: Tr.t(card.hasWon ? "lucky_wheel.win_title" : "lucky_wheel.lose_title")
        font.pixelSize: 28
        font.weight: Font.Black
        color: card.hasWon ? "#E65100" : "#455A64"
    }
    Line {
        visible: !card.hasWon
        text: Tr.t("lucky_wheel.lose_subtitle")
        look: Theme.bodyLarge
        color: "#616161"
    }
    Line {
        visible: card.hasWon
        text: Tr.t("lucky_wheel.win_points_line", {count: LuckyWheel.prizePoints})
        font.pixelSize: 32
        font.weight: Font.Black
        color: "#388E3C"

        NumberAnimation on scale { from: 0; to: 1; duration: 900; easing.type: Easing.OutElastic; easing.period: 0.4 }
    }
    Row {
        anchors.horizontalCenter: parent.horizontalCenter
        visible: card.hasWon
        spacing: 6

        AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: "check-circle"; size: 20; color: "#43A047" }
        AppText {
            width: Math.min(Math.ceil(implicitWidth), card.width - 26)
            text: Tr.t("lucky_wheel.win_points_added")
            font.pixelSize: 15
            font.weight: Font.DemiBold
            color: "#2E7D32"
        }
    }
    Item { width: 1; height: 8 }
    Rectangle {
        width: parent.width
        height: lines.height + 30
        radius: 14
        color: "#FFF3E0"
        border.color: "#FFE0B2"

        AppIcon {
            id: sign

            anchors { left: parent.left; top: parent.top; leftMargin: 14; topMargin: 16 }
            icon: "hourglass-bottom"
            size: 20
            color: "#F57C00"
        }
        Column {
            id: lines

            anchors { left: sign.right; right: parent.right; top: parent.top; leftMargin: 8; rightMargin: 14; topMargin: 14 }
            spacing: 2

            AppText {
                width: parent.width
                text: LuckyWheel.nextTryLines[0]
                look: Theme.labelLarge
                color: "#BF360C"
            }
            AppText {
                width: parent.width
                text: LuckyWheel.nextTryLines[1]
                look: Theme.labelMedium
                color: "#BF360C"
            }
        }
    }
}
