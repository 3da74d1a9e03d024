import QtQuick
import Tavu.Browse
import Tavu.Ui

// A country in one row: how many rooms it has, and how many people are in them.
Pressable {
    id: card

    required property string code // empty for all countries
    required property int roomCount
    required property int onlineCount
    readonly property color accent: code === "" ? Theme.primaryColor : Theme.isDarkTheme ? "#94A3B8" : "#64748B"

    implicitHeight: 60
    radius: 14
    shrink: 0.99
    text: CountryNames.of(code)

    background: Rectangle {
        radius: card.radius
        color: card.hovered ? Theme.blend(Theme.themeForegroundColor, card.accent, 0.05) : Theme.themeForegroundColor
        border.width: card.code === "" ? 2 : 1
        border.color: card.code === "" ? Theme.primaryColor : Theme.isDarkTheme ? "#374151" : "#E2E8F0"
        Behavior on color { ColorAnimation { duration: 200 } }

        SoftShadow { anchors.fill: parent; radius: card.radius; color: "#0D000000"; blur: 8; drop: 2 }
    }

    FramedCountryFlag {
        id: flag

        anchors.left: parent.left
        anchors.leftMargin: 14
        anchors.verticalCenter: parent.verticalCenter
        code: card.code
        accent: card.accent
    }
    AppText {
        anchors.left: flag.right
        anchors.right: chips.left
        anchors.leftMargin: 12
        anchors.rightMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        text: card.text
        look: Theme.titleSmall
        font.pixelSize: 15
        font.weight: Font.ExtraBold
        maximumLineCount: 2
    }
    Row {
        id: chips

        anchors.right: parent.right
        anchors.rightMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        spacing: 8

        CountryStatChip {
            count: card.roomCount
            label: Tr.t("rooms.segment.rooms_label", {count: card.roomCount})
            accent: card.accent
        }
        CountryStatChip {
            count: card.onlineCount
            label: Tr.t("rooms.segment.online_label")
            accent: Theme.isDarkTheme ? "#81C784" : "#2E7D32"
            hasDot: true
        }
    }
}
