import QtQuick
import Tavu.Room
import Tavu.Services
import Tavu.Ui

// A row in the chat that tells who has won on the lucky wheel.
Item {
    id: row

    required property chatMessage message
    readonly property bool isDark: Theme.isDarkTheme
    readonly property real fontSize: UserSettings.fontSize
    readonly property color frame: isDark ? "#D4AF37" : "#E6C35C"
    readonly property color badge: isDark ? "#FFE082" : "#8A6508"

    implicitHeight: content.height + 28

    SoftShadow {
        anchors.fill: card
        radius: card.radius
        blur: 14
        drop: 4
        color: Theme.tint(row.frame, row.isDark ? 0.18 : 0.22)
    }
    GradientBox {
        id: card

        x: 8
        width: parent.width - 16
        height: parent.height - 4
        radius: 18
        direction: GradientBox.Vertical
        colors: row.isDark ? ["#3D3420", "#2A2418"] : ["#FFF9E8", "#FFF0C2"]
        borderColor: Theme.tint(row.frame, 0.55)
        borderWidth: 1.2
    }
    Column {
        id: content

        anchors.horizontalCenter: card.horizontalCenter
        y: 12
        width: card.width - 24
        spacing: 4

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            bottomPadding: 4
            spacing: 5

            AppIcon { anchors.verticalCenter: parent.verticalCenter; icon: "casino"; size: 16; color: row.badge }
            AppText {
                text: Tr.t("lucky_wheel.room_win_badge")
                font.pixelSize: row.fontSize * 0.78
                font.weight: Font.Bold
                color: row.badge
            }
        }
        AppText {
            width: parent.width
            text: row.message.senderLabel
            font.pixelSize: row.fontSize * 1.05
            font.weight: Font.ExtraBold
            color: row.isDark ? "#FFF8E1" : "#5D4037"
            horizontalAlignment: Text.AlignHCenter
        }
        AppText {
            width: parent.width
            text: Tr.t("lucky_wheel.room_win_body", {count: Number(row.message.text)})
            font.pixelSize: row.fontSize * 0.95
            font.weight: Font.DemiBold
            color: row.isDark ? "#FFECB3" : "#6D4C41"
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
