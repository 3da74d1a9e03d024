import QtQuick
import Tavu.Ui

// Two badges with an arrow between them: a guest becomes a registered member.
Row {
    id: badges

    required property color color
    readonly property real share: (width - arrow.width - 2 * spacing) / 2

    width: 320
    spacing: 8

    component Badge: Rectangle {
        id: badge

        property string icon
        property string text
        property bool highlighted: false
        property color accent

        height: column.height + 20
        radius: 14
        color: highlighted ? Theme.tint(accent, Theme.isDarkTheme ? 0.18 : 0.08) : Theme.mutedSurfaceColor
        border.width: highlighted ? 1.5 : 1
        border.color: highlighted ? Theme.tint(accent, 0.45) : Theme.themedBorderColor

        Column {
            id: column

            anchors.centerIn: parent
            width: parent.width - 16
            spacing: 4

            AppIcon {
                anchors.horizontalCenter: parent.horizontalCenter
                icon: badge.icon
                size: 22
                color: badge.highlighted ? badge.accent : Theme.secondaryTextColor
            }
            AppText {
                width: parent.width
                text: badge.text
                look: Theme.labelMedium
                font.weight: badge.highlighted ? Font.Bold : Font.Medium
                color: !badge.highlighted ? Theme.secondaryTextColor
                                          : Theme.isDarkTheme ? Theme.themeTextColor : badge.accent
                horizontalAlignment: Text.AlignHCenter
            }
        }
    }

    Badge {
        width: badges.share
        accent: badges.color
        icon: "person-outline"
        text: Tr.t("guest_prompt.badge_guest")
        highlighted: true // what the user is now
    }
    AppIcon {
        id: arrow

        anchors.verticalCenter: parent.verticalCenter
        icon: "arrow-forward"
        size: 18
        color: Theme.secondaryTextColor
    }
    Badge {
        width: badges.share
        accent: badges.color
        icon: "verified-user"
        text: Tr.t("guest_prompt.badge_registered")
    }
}
