import QtQuick
import Tavu.Gifts
import Tavu.Room
import Tavu.Ui

// Announces in the chat that a top supporter has come or gone.
Item {
    id: banner

    required property chatMessage message
    readonly property supporterPresence giver: message.data
    readonly property bool hasCome: message.systemMessageType === "join_supporter"
    readonly property bool isDark: Theme.isDarkTheme
    readonly property color tierColor: hasCome ? card.tierColor : Theme.blend(card.tierColor, "#9E9E9E", 0.38)
    readonly property color statusColor: hasCome ? (isDark ? "#66BB6A" : "#43A047") : (isDark ? "#FF8A65" : "#E65100")
    readonly property string period: giver.period === "month" || giver.period === "week" ? giver.period : "all"
    readonly property color periodColor: ({month: "#42A5F5", week: "#66BB6A", all: "#A78BFA"})[period]

    implicitHeight: card.height + 16 + 12
    opacity: 0
    LayoutMirroring.enabled: Tr.rightToLeft
    LayoutMirroring.childrenInherit: true

    ParallelAnimation {
        running: true

        NumberAnimation { target: banner; property: "opacity"; to: banner.hasCome ? 1 : 0.9; duration: 320; easing.type: Easing.OutCubic }
        NumberAnimation {
            target: slide
            property: "y"
            from: banner.height * (banner.hasCome ? 0.08 : -0.06)
            to: 0
            duration: 320
            easing.type: Easing.OutCubic
        }
    }

    RankedCard {
        id: card

        x: 14 // beside the chat's scroll bar, also with the tab that stands out
        y: 8 + 12 // leaves room for the tab above it
        width: parent.width - x - 6
        height: Math.max(badge.height + 8, content.height) + 20
        rank: banner.giver.rank
        tier: banner.giver.tier
        isHighlighted: banner.hasCome
        transform: Translate { id: slide }

        DashedBorder {
            anchors.fill: parent
            visible: !banner.hasCome
            color: Theme.tint(banner.tierColor, 0.55)
        }
        Rectangle {
            anchors.left: parent.left
            anchors.leftMargin: 1
            anchors.verticalCenter: parent.verticalCenter
            width: 4
            height: parent.height - 2 * parent.radius
            radius: 2
            color: banner.statusColor
        }
        Column {
            id: badge

            anchors.left: parent.left
            anchors.leftMargin: 14
            anchors.verticalCenter: parent.verticalCenter
            anchors.verticalCenterOffset: 4 // the tab covers the upper edge
            width: Math.max(64, label.implicitWidth, chip.width)
            spacing: 3

            AppIcon {
                anchors.horizontalCenter: parent.horizontalCenter
                icon: ["emoji-events", "military-tech", "workspace-premium", "diamond", "star"][card.tier - 1]
                size: 24
                color: banner.tierColor
            }
            AppText {
                id: label

                anchors.horizontalCenter: parent.horizontalCenter
                text: Tr.t("presence.vip.badge_label")
                font.pixelSize: 10
                font.weight: Font.Bold
                color: Theme.adaptiveGreyTextColor
            }
            Rectangle {
                id: chip

                anchors.horizontalCenter: parent.horizontalCenter
                width: periodText.implicitWidth + 12
                height: 16
                radius: 6
                color: Theme.tint(banner.periodColor, 0.16)

                AppText {
                    id: periodText

                    anchors.centerIn: parent
                    text: Tr.t("presence.period." + banner.period)
                    font.pixelSize: 9
                    font.weight: Font.Bold
                    color: Theme.isDarkTheme ? Theme.distinct(banner.periodColor) : Theme.blend(banner.periodColor, "#000000", 0.35)
                }
            }
        }
        Column {
            id: content

            anchors.left: badge.right
            anchors.leftMargin: 8
            anchors.right: parent.right
            anchors.rightMargin: 12
            anchors.verticalCenter: parent.verticalCenter
            spacing: 5

            Row {
                width: parent.width
                visible: name.text !== ""
                spacing: 6

                AppIcon {
                    id: way

                    anchors.verticalCenter: parent.verticalCenter
                    icon: banner.hasCome ? "login" : "logout"
                    size: 16
                    color: banner.statusColor
                    transform: Scale { origin.x: 8; xScale: Tr.rightToLeft ? -1 : 1 }
                }
                AppText {
                    width: parent.width - way.width - parent.spacing
                    text: Tr.t(banner.hasCome ? "presence.vip.headline_join" : "presence.vip.headline_leave")
                    font.pixelSize: 16
                    font.weight: Font.DemiBold
                    color: banner.hasCome ? Theme.themeTextColor : Theme.tint(Theme.adaptiveGreyTextColor, 0.9)
                    maximumLineCount: 2
                }
            }
            Rectangle {
                anchors.left: parent.left
                width: Math.min(parent.width, Math.ceil(name.implicitWidth) + 20)
                height: name.implicitHeight + 6
                visible: name.text !== ""
                radius: 8
                color: Theme.tint(banner.tierColor, 0.1)
                border.color: Theme.tint(banner.tierColor, 0.32)

                AppText {
                    id: name

                    anchors.centerIn: parent
                    width: Math.min(Math.ceil(implicitWidth), parent.width - 20)
                    text: banner.giver.name.trim()
                    font.pixelSize: 17
                    font.weight: Font.ExtraBold
                    color: Theme.themeTextColor
                    maximumLineCount: 1
                }
            }
            AppText {
                width: parent.width
                visible: name.text === ""
                text: banner.message.text
                font.pixelSize: 18
                font.weight: Font.Bold
                color: Theme.themeTextColor
                horizontalAlignment: Text.AlignHCenter
            }
        }
        Row {
            anchors.left: parent.left
            anchors.leftMargin: -3
            y: -12
            spacing: 4

            Rectangle {
                width: 30
                height: 30
                radius: 15
                visible: banner.giver.rank > 0
                color: Theme.blend(banner.tierColor, "#000000", 0.35)
                border.width: 2
                border.color: banner.tierColor

                SoftShadow { anchors.fill: parent; radius: 15; blur: 6; drop: 1; color: "#40000000" }
                AppText {
                    anchors.centerIn: parent
                    text: banner.giver.rank
                    font.pixelSize: banner.giver.rank < 100 ? 14 : 10
                    font.weight: Font.Bold
                    color: "#FFFFFF"
                }
            }
            Rectangle {
                anchors.verticalCenter: parent.verticalCenter
                width: status.implicitWidth + 12
                height: 16
                radius: 5
                color: banner.statusColor

                AppText {
                    id: status

                    anchors.centerIn: parent
                    text: Tr.t(banner.hasCome ? "presence.vip.status_join" : "presence.vip.status_leave")
                    font.pixelSize: 9
                    font.weight: Font.ExtraBold
                    color: Theme.textOn(banner.statusColor)
                }
            }
        }
    }
}
