import QtQuick
import Tavu.Ui

// The number of people in a room.
Rectangle {
    id: badge

    required property int count
    property bool premiumStyled: false
    readonly property bool lively: count > 0

    implicitWidth: row.width + 14
    implicitHeight: 20
    radius: 10
    color: premiumStyled ? "#E6FFFFFF" : lively ? "#1A1B5E20" : Theme.tint("#9E9E9E", 0.1)
    border.width: lively ? 1 : 0
    border.color: Theme.tint("#43A047", 0.35)

    Row {
        id: row

        anchors.centerIn: parent
        spacing: 4

        Rectangle {
            anchors.verticalCenter: parent.verticalCenter
            width: 6
            height: 6
            radius: 3
            color: badge.lively ? "#43A047" : Theme.tint("#9E9E9E", 0.55)
        }
        AppText {
            anchors.verticalCenter: parent.verticalCenter
            text: badge.count
            look: Theme.labelSmall
            font.weight: Font.ExtraBold
            color: !badge.lively ? Theme.tint("#9E9E9E", 0.75)
                                 : Theme.isDarkTheme && !badge.premiumStyled ? "#81C784" : "#2E7D32"
        }
    }
}
