import QtQuick
import Tavu.Ui

// Explains what a points agent is.
PromptDialog {
    id: dialog

    required property string name
    readonly property color gold: Theme.isDarkTheme ? "#E8D29A" : accent

    accent: "#8A6A2F"
    icon: "storefront"
    title: Tr.t("participants.quick.points_agent_title")

    Rectangle {
        anchors.horizontalCenter: parent?.horizontalCenter
        width: chip.width + 32
        height: chip.height + 12
        radius: height / 2
        color: Theme.tint(dialog.gold, 0.18)

        AppText {
            id: chip

            anchors.centerIn: parent
            width: Math.min(implicitWidth, dialog.width - 80)
            text: dialog.name
            font.weight: Font.Bold
            color: dialog.gold
            maximumLineCount: 1
        }
    }
    AppText {
        width: parent?.width ?? 0
        text: Tr.t("participants.quick.points_agent_message")
        look: Theme.bodyLarge
        horizontalAlignment: Text.AlignHCenter
    }
    Rectangle {
        width: parent?.width ?? 0
        height: notice.implicitHeight + 24
        radius: 12
        color: Theme.tint(dialog.gold, 0.12)

        AppText {
            id: notice

            x: 12
            y: 12
            width: parent.width - 24
            text: Tr.t("participants.quick.points_agent_notice")
            color: Theme.secondaryTextColor
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
