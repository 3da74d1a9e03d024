import QtQuick
import Tavu.Ui

// An action of a panel: its icon above its name. Several stand side by side in a QuickActionRow.
Pressable {
    id: tile

    required property color accent
    property bool active: false // the action is in force now, and choosing it ends that

    implicitWidth: 88
    implicitHeight: mark.height + label.implicitHeight + 32
    radius: 14
    opacity: enabled ? 1 : 0.45

    background: Rectangle {
        radius: 14
        color: Theme.blend(Theme.isDarkTheme ? "#0BFFFFFF" : "#FAFBFC", tile.accent,
                           tile.down ? 0.24 : tile.active ? 0.16 : tile.hovered ? 0.08 : 0)
        border.color: tile.active ? tile.accent : Theme.isDarkTheme ? "#52B8BCC6" : "#66B8BCC6"
    }
    TintedIconTile {
        id: mark

        anchors.horizontalCenter: parent.horizontalCenter
        y: 12
        accent: tile.accent
        icon: tile.icon.name
        highlighted: Theme.isDarkTheme
    }
    AppText {
        id: label

        x: 8
        y: mark.y + mark.height + 8
        width: parent.width - 16
        text: tile.text
        font.pixelSize: 12
        font.weight: Font.Bold
        lineHeight: 15
        color: Theme.isDarkTheme ? "#F0F2F5" : "#1E232B"
        horizontalAlignment: Text.AlignHCenter
        maximumLineCount: 2
    }
}
