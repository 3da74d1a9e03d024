import QtQuick
import Tavu.Account
import Tavu.Ui

PromptCard {
    id: row

    required property string icon

    topAligned: true

    Rectangle {
        width: 36
        height: 36
        radius: 10
        color: Theme.tint(row.color, Theme.isDarkTheme ? 0.22 : 0.12)

        AppIcon {
            anchors.centerIn: parent
            icon: row.icon
            size: 20
            color: Theme.isDarkTheme ? Theme.blend(row.color, "#FFFFFF", 0.35) : row.color
        }
    }
}
