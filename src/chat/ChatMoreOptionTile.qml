import QtQuick
import Tavu.Ui

// A tile for something that can be sent besides texts. `active`: it is going on now. `muted`: the
// user isn't allowed to use it.
Pressable {
    id: tile

    required property color accent
    property bool active: false
    property bool muted: false

    radius: 16

    contentItem: Column {
        spacing: 6

        Rectangle {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 56
            height: 56
            radius: 16
            color: {
                if (tile.muted)
                    return Theme.isDarkTheme ? "#B71C1C" : "#FFCDD2"
                const ground = tile.active ? tile.accent : Theme.isDarkTheme ? "#3D3D3D" : "#EEEEEE"
                return Theme.blend(ground, tile.accent, tile.hovered ? 0.12 : 0)
            }
            Behavior on color { ColorAnimation { duration: 200 } }

            SoftShadow { anchors.fill: parent; radius: 16; blur: tile.active ? 10 : 3; drop: tile.active ? 4 : 1 }
            AppIcon {
                anchors.centerIn: parent
                icon: tile.icon.name
                size: 28
                color: tile.muted ? Theme.isDarkTheme ? "#E57373" : "#D32F2F"
                                  : tile.active ? "#FFFFFF" : Theme.isDarkTheme ? "#BDBDBD" : "#616161"
            }
            Rectangle {
                x: parent.width - 14
                y: -6
                width: 20
                height: 20
                radius: 10
                visible: tile.muted
                color: Theme.dangerColor
                border.width: 2
                border.color: "#FFFFFF"

                AppIcon { anchors.centerIn: parent; icon: "block"; size: 12; color: "#FFFFFF" }
            }
        }
        AppText {
            anchors.horizontalCenter: parent.horizontalCenter
            text: tile.muted ? Tr.t("chat.more_option.muted") : tile.text
            font.pixelSize: 12
            font.weight: tile.muted || tile.active ? Font.Bold : Font.Normal
            color: tile.muted ? Theme.dangerTextColor : tile.active ? tile.accent : Theme.secondaryTextColor
        }
    }
}
