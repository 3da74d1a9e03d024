import QtQuick
import Tavu.Ui

Item {
    Column {
        anchors.centerIn: parent
        width: Math.min(parent.width - 48, 360)

        GradientBox {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 96
            height: 96
            radius: 48
            colors: Theme.isDarkTheme ? ["#47EAB308", "#1FF59E0B"] : ["#FFF7D6", "#73FFE082"]

            SoftShadow {
                anchors.fill: parent
                radius: 48
                color: Theme.tint("#F59E0B", Theme.isDarkTheme ? 0.12 : 0.2)
                blur: 24
                drop: 4
            }
            AppIcon {
                anchors.centerIn: parent
                icon: "star"
                size: 44
                color: Theme.isDarkTheme ? "#FCD34D" : "#D97706"
            }
        }
        Item { width: 1; height: 22 }
        AppText {
            width: parent.width
            text: Tr.t("rooms.no_favorite_rooms")
            look: Theme.titleLarge
            font.weight: Font.ExtraBold
            horizontalAlignment: Text.AlignHCenter
        }
        Item { width: 1; height: 10 }
        AppText {
            width: parent.width
            text: Tr.t("rooms.tap_star_to_add")
            color: Theme.secondaryTextColor
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
