import QtQuick
import Tavu.Ui

Rectangle {
    id: badge

    required property int count

    implicitHeight: label.height + 6
    radius: 10
    color: Theme.isDarkTheme ? "#0FFFFFFF" : "#F1F5F9"

    AppText {
        id: label

        x: 4
        y: 3
        width: parent.width - 8
        text: Tr.t("rooms.country_card.rooms_badge", {count: badge.count})
        look: Theme.labelSmall
        font.pixelSize: 9
        font.weight: Font.Bold
        color: Theme.isDarkTheme ? "#E0E0E0" : "#475569"
        horizontalAlignment: Text.AlignHCenter
        maximumLineCount: 2
    }
}
